/*
 * Answers with the questions stored under a lesson's film, put into the field names of the reply.
 * The lesson is found by `chapterId`, and a refusal for this caller ends the call before any
 * question is looked up.
 */
import { questions, type Question } from '../../data/questions'
import { number } from '../../fields'
import { ok, Refusal, type Routes } from '../../topic'
import { findLesson, refusalOf } from '../lessons'

function questionRecord({ at, from, text, right, wrong, why, strict }: Question) {
  // A wrong one first, so that the first option isn't always right.
  const options = [wrong[0]!, ...right, ...wrong.slice(1)]
  return {
    showtime: at,
    backtime: from,
    content: text,
    answers: JSON.stringify(options.map((content) => ({ content, isright: right.includes(content) ? 1 : 0 }))),
    isjump: strict ? 0 : 1,
    keepplay: strict ? 0 : 1,
    explaininfo: why,
  }
}

/** What a lesson asks while it plays. */
export const routes: Routes = {
  'GET /api-pro/school/course/videoQuestions': (call) => {
    const lesson = findLesson(number(call.data.chapterId))
    const refusal = lesson && refusalOf(call, lesson)
    if (refusal) throw new Refusal(500, refusal)
    // An unknown lesson passes the check above, as there is nothing to refuse; like a course
    // without `task` or a film without questions, it gets an empty list.
    return ok((lesson?.course.task && questions[lesson.film]?.map(questionRecord)) || [])
  },
}
