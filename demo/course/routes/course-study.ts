/*
 * Lets members write notes and questions beside a course and reads them back. Both add routes find
 * the place through placeOf and the text through contentOf, then put the new entry at the front of
 * an array that a study helper hands out. The two list routes pass through writtenList, which
 * joins each entry with its course and the member's name and picture. The question list and the
 * unread count share unreadAnswers, so opening the list is what brings the count down.
 */
import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { dateTimeText } from '../../dates'
import { list, number, same, text } from '../../fields'
import { answeredQuestions, notes, ownQuestions, sentQuestions } from '../../learning/study'
import { ownPicture, showPicture } from '../../pictures'
import { findMajor } from '../../school/catalogue'
import { ok, page, Refusal, type Call, type Routes } from '../../topic'
import { findCourse } from '../courses'
import { findLesson, refusalOf } from '../lessons'

const MOST_PICTURES = 3

/** `read`: how many of the teachers' new answers the member has seen. */
const unreadAnswers = rememberOfMember('unread answers', ({ unreadAnswers: count = 0 }) => ({ count, read: 0 }))

/** Where in a course somebody writes: at a lesson that they may watch, or beside them all. */
function placeOf(call: Call) {
  const { moduleId, courseId } = call.data
  const lesson = findLesson(number(moduleId))
  const course = lesson?.course ?? findCourse(number(courseId))
  // A moduleId that leads to no lesson is refused even if courseId is good; otherwise the remark
  // would silently land beside the whole course.
  if (!course || (text(moduleId) && !lesson)) throw new Refusal(500, '课程不存在或已下架')
  const refusal = refusalOf(call, lesson ?? { course })
  if (refusal) throw new Refusal(500, refusal)
  // The lesson's own course wins over the courseId that was sent. A moduleId of 0 marks a remark
  // beside the course as a whole.
  return { courseId: course.courseId, moduleId: lesson?.chapterId ?? 0 }
}

function contentOf({ data }: Call): string {
  const content = text(data.content).trim()
  if (!content || content.length > 1000) throw new Refusal(400, '请输入1-1000个字')
  return content
}

/**
 * Whole seconds from the start, never negative: 12.7 becomes 12 and -3 becomes 0.
 */
const secondOf = (value: unknown): number => Math.max(0, Math.floor(number(value)))

/** All that a member has written, or what is about one subject. A lecture is no course that could be played. */
function writtenList(call: Call, { nickname: userName, avatar }: Member, written: { courseId: number }[]) {
  const { subjectId } = call.data
  const rows = written
    .map((remark) => ({ remark, course: findCourse(remark.courseId)! }))
    .filter(({ course }) => !text(subjectId) || same(course.subject?.subjectId, subjectId))
    .map(({ remark, course }) => ({ ...remark, userName, avatar, courseId: course.courseType === 6 ? '' : course.courseId }))
  return page(call, rows)
}

/** What learners write beside a course. */
export const routes: Routes = {
  'PUT /api-pro/school/member/courseNotes/add': (call) => {
    const member = needMember(call)
    const own = notes(member)
    // The entry is built before unshift runs, so a refusal from placeOf or contentOf leaves the
    // list as it was. Newest come first, and with three notes the next id is 4, which stays unique
    // only while nothing is removed.
    own.unshift({
      ...placeOf(call),
      id: own.length + 1,
      createTime: dateTimeText(new Date()),
      content: contentOf(call),
      isHard: number(call.data.isHard) ? 1 : 0,
      notesTime: secondOf(call.data.notesTime),
    })
    return ok()
  },

  // Of the exam that they prepare for at the moment.
  'GET /api-pro/school/course/video/notes': (call) => {
    const member = needMember(call)
    const major = findMajor(call.data.specialtyId)
    return writtenList(
      call,
      member,
      notes(member).filter(({ courseId }) => !major || findCourse(courseId)!.major === major),
    )
  },

  'GET /api-pro/school/member/courseQuestion/myList': (call) => {
    const member = needMember(call)
    // With a starting count of 2 and three answers, the unread count is 2 + 3 - 0 = 5. This makes
    // it 0 + 3 - 3 = 0, and a fourth answer makes it 1.
    Object.assign(unreadAnswers(member), { count: 0, read: answeredQuestions(call, member).length })
    return writtenList(call, member, ownQuestions(call, member))
  },

  'GET /api-pro/school/member/courseQuestion/myUnreadCount': (call) => {
    const member = needMember(call)
    const { count, read } = unreadAnswers(member)
    return ok(count + answeredQuestions(call, member).length - read)
  },

  'PUT /api-pro/school/member/courseQuestion/add': (call) => {
    const member = needMember(call)
    const { userId: memberId, nickname: name, avatar } = member
    const pictures = list(call.data.img).map(ownPicture)
    // An undefined entry is a picture that ownPicture did not accept; it is refused with the same
    // words as a fourth picture.
    if (pictures.length > MOST_PICTURES || pictures.includes(undefined)) throw new Refusal(400, '最多上传3张图片')
    for (const picture of pictures) showPicture(call, member, picture!)
    const all = sentQuestions(call)
    all.unshift({
      ...placeOf(call),
      memberId,
      name,
      avatar,
      id: all.length + 1,
      createTime: dateTimeText(new Date()),
      content: contentOf(call),
      img: pictures.join(','),
      questionTime: secondOf(call.data.questionTime),
      replyContent: '',
    })
    return ok()
  },
}
