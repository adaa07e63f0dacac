/*
 * Serves what learners say of a course and takes in one evaluation from each member who owns it. A
 * list is put together anew at each call: what members wrote, kept in evaluationsWritten, goes
 * ahead of sample evaluations that follow from the course and today's date. The list, the average
 * and the check for an earlier evaluation all go through evaluationsOf, so a new one counts in
 * them from the next call on.
 */
import { needMember } from '../../account/access'
import type { Course } from '../../data/courses'
import { buyers } from '../../data/reviews'
import { evaluations } from '../../data/study'
import { addDays, dateTimeText, daysFromNow } from '../../dates'
import { number, text } from '../../fields'
import { ok, page, Refusal, remember, type Call, type Routes } from '../../topic'
import { findCourse } from '../courses'
import { owns } from '../lessons'

interface Evaluation {
  courseId: number
  memberId: number
  name: string
  createTime: string
  grade: number
  content: string
}

/** What members have written since the school was started, the newest first. */
export const evaluationsWritten = remember('course evaluations', (): Evaluation[] => [])

function courseAsked({ data }: Call): Course {
  const course = findCourse(number(data.courseId))
  if (!course) throw new Refusal(500, '课程不存在或已下架')
  return course
}

/** The main classes have them all, others a few or none; of a lecture nobody has heard much yet. */
function evaluationsOf(call: Call, { courseId, courseType, className }: Course): Evaluation[] {
  // Outside the two special cases the count is 0, 2, 4 or 6: course 1103 leaves 3 when divided by
  // 4, so it shows 6.
  const count = className === '精讲班' ? evaluations.length : courseType === 6 ? 0 : (courseId % 4) * 2
  // The dates move along with today: index 0 is yesterday at 8:42, index 1 three days ago at 9:42.
  // That keeps the newest first, as in the stored list. Names start over when buyers runs out.
  const earlier = evaluations.slice(0, count).map(([grade, content], index): Evaluation => ({
    courseId,
    grade,
    content,
    memberId: 0,
    name: buyers[index % buyers.length]!,
    createTime: dateTimeText(addDays(daysFromNow(0, `${8 + (index % 14)}:42`), -1 - index * 2)),
  }))
  return [...evaluationsWritten(call).filter((own) => own.courseId === courseId), ...earlier]
}

/** Whose they are is nobody's business. */
const recordOf = ({ name, createTime, grade, content }: Evaluation) => ({ name, createTime, grade, content })

export const evaluationRecords = (call: Call, course: Course) => evaluationsOf(call, course).map(recordOf)

const ownOf = (call: Call, course: Course, userId: number): Evaluation[] => evaluationsOf(call, course).filter(({ memberId }) => memberId === userId)

/** What learners say of a course. */
export const routes: Routes = {
  'GET /api-pro/school/course/courseComment/list': (call) => page(call, evaluationRecords(call, courseAsked(call))),

  'GET /api-pro/school/member/courseComment/getMyComments': (call) => {
    const { userId } = needMember(call)
    const course = courseAsked(call)
    const all = evaluationsOf(call, course)
    const sum = all.reduce((sum, { grade }) => sum + grade, 0)
    // The average is over everybody's grades, not the member's own; without any it is 0, as 0 / 0
    // would give NaN.
    return ok({ averageGrade: all.length ? sum / all.length : 0, myComments: ownOf(call, course, userId).map(recordOf) })
  },

  'PUT /api-pro/school/member/courseComment/add': (call) => {
    const member = needMember(call)
    const course = courseAsked(call)
    const grade = number(call.data.grade)
    const content = text(call.data.content)
    if (!owns(member, course)) throw new Refusal(500, '购买课程后，才能评价哦')
    if (ownOf(call, course, member.userId).length) throw new Refusal(500, '您已评价过该课程')
    // Half grades are refused too, and 1000 characters still pass.
    if (![1, 2, 3, 4, 5].includes(grade) || !content || content.length > 1000) throw new Refusal(400, '参数校验失败')
    const { userId: memberId, nickname: name } = member
    // Put in front, because readers count on the newest first.
    evaluationsWritten(call).unshift({ courseId: course.courseId, memberId, name, grade, content, createTime: dateTimeText(new Date()) })
    return ok()
  },
}
