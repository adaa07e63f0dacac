import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { dateTimeText } from '../../dates'
import { list, number, text } from '../../fields'
import { answeredQuestions, notes, sentQuestions } from '../../learning/study'
import { ownPicture } from '../../pictures'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { findCourse } from '../courses'
import { findLesson, owns, refusalOf } from '../lessons'

const MOST_PICTURES = 3

const unreadAnswers = rememberOfMember('unread answers', ({ unreadAnswers: count = 0 }) => ({ count }))

/** Where in a course somebody writes: at a lesson that they may watch, or beside them all. */
function placeOf(call: Call, member: Member) {
  const { moduleId, courseId } = call.data
  const lesson = findLesson(number(moduleId))
  const course = lesson?.course ?? findCourse(number(courseId))
  if (!course || (text(moduleId) && !lesson)) throw new Refusal(500, '课程不存在或已下架')
  const refusal = lesson ? refusalOf(call, lesson) : owns(member, course) ? '' : '购买课程后，才能学习哦'
  if (refusal) throw new Refusal(500, refusal)
  return { courseId: course.courseId, moduleId: lesson?.chapterId ?? 0 }
}

function contentOf({ data }: Call): string {
  const content = text(data.content).trim()
  if (!content || content.length > 1000) throw new Refusal(400, '请输入1-1000个字')
  return content
}

const secondOf = (value: unknown): number => Math.max(0, Math.floor(number(value)))

/** What learners write beside a course. */
export const routes: Routes = {
  'PUT /api-pro/school/member/courseNotes/add': (call) => {
    const member = needMember(call)
    const own = notes(member)
    own.unshift({
      ...placeOf(call, member),
      id: own.length + 1,
      createTime: dateTimeText(new Date()),
      content: contentOf(call),
      isHard: number(call.data.isHard) ? 1 : 0,
      notesTime: secondOf(call.data.notesTime),
    })
    return ok()
  },

  'GET /api-pro/school/member/courseQuestion/myUnreadCount': (call) => {
    const member = needMember(call)
    return ok(unreadAnswers(member).count + answeredQuestions(call, member).length)
  },

  'PUT /api-pro/school/member/courseQuestion/add': (call) => {
    const member = needMember(call)
    const { userId: memberId, nickname: name, avatar } = member
    const pictures = list(call.data.img).map(ownPicture)
    if (pictures.length > MOST_PICTURES || pictures.includes(undefined)) throw new Refusal(400, '最多上传3张图片')
    const all = sentQuestions(call)
    all.unshift({
      ...placeOf(call, member),
      memberId, name, avatar,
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
