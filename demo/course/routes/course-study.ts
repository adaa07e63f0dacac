import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { studyForms } from '../../data/study'
import { dateTimeText } from '../../dates'
import { list, number, same, text } from '../../fields'
import { notes, sentQuestions } from '../../learning/study'
import { ownPicture } from '../../pictures'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { findCourse } from '../courses'
import { findLesson, owns, refusalOf } from '../lessons'

const MOST_PICTURES = 3

/** Ids of the forms that a member has handed in. */
const handedIn = rememberOfMember('study forms', () => new Set<number>())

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

/** By field. */
function valuesOf(formJson: unknown): Map<string, unknown> {
  try {
    return new Map(Object.entries(JSON.parse(text(formJson)) as object))
  } catch {
    throw new Refusal(400, '参数校验失败')
  }
}

/** What learners write beside a course, and what they tell the school before it. */
export const routes: Routes = {
  // A package has a form of its own, or none.
  'GET /api-pro/school/member/courseForm/query': (call) => {
    const member = needMember(call)
    const form = studyForms[number(call.data.courseId ?? call.data.cId)]
    return ok(form && !handedIn(member).has(form.id) ? { fId: form.id, content: JSON.stringify({ fields: form.fields }) } : {})
  },

  'POST /api-pro/school/member/material/save': (call) => {
    const member = needMember(call)
    const { dataId, formId, formJson } = call.data
    const form = studyForms[number(dataId)]
    if (!form || !same(form.id, formId)) throw new Refusal(500, '表单不存在')
    const values = valuesOf(formJson)
    const missing = form.fields.find(({ __vModel__, __config__ }) => __config__.required && !text(values.get(__vModel__)))
    if (missing) throw new Refusal(500, `请填写${missing.__config__.label}`)
    handedIn(member).add(form.id)
    return ok()
  },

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

  'GET /api-pro/school/member/courseQuestion/myUnreadCount': (call) => ok(unreadAnswers(needMember(call)).count),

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
