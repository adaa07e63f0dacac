import { PAPER_TYPE } from '../../src/services/question/paper-types'
import { avatarOf, rememberOfMember, type Member } from '../account/members'
import { findLesson, lessonsOf, membersOf } from '../course/lessons'
import type { Course } from '../data/courses'
import { buyers } from '../data/reviews'
import { askedQuestions, stages } from '../data/study'
import { addDays, dateTimeText, daysFromNow } from '../dates'
import { papersOf } from '../question/papers'
import { remember, type Call } from '../topic'

/** What stands beside the lessons of a course. */

interface Written {
  id: number
  courseId: number
  /** The lesson; 0 without one. */
  moduleId: number
  createTime: string
  content: string
}

interface Note extends Written {
  isHard: number
  notesTime: number
}

interface Question extends Written {
  memberId: number
  name: string
  avatar: string
  img: string
  questionTime: number
  replyContent: string
  replyTime?: string
}

/** So many days ago, in the evening. */
const evening = (days: number): string => dateTimeText(addDays(daysFromNow(0, '20:16'), -days))

const lessonAt = (courseId: number, lesson?: number): number => (lesson ? findLesson(courseId * 100 + lesson)!.chapterId : 0)

/** The member's own, the newest first. */
export const notes = rememberOfMember('course notes', ({ notes = [] }) =>
  notes.map(({ courseId, lesson, second = 0, content, hard }, index): Note => ({
    id: notes.length - index,
    courseId,
    moduleId: lessonAt(courseId, lesson),
    content,
    createTime: evening(index + 1),
    isHard: hard ? 1 : 0,
    notesTime: second,
  })),
)

export const notesOf = (member: Member, { courseId }: Course) =>
  notes(member)
    .filter((note) => note.courseId === courseId)
    .map((note) => ({ ...note, name: member.nickname, avatar: member.avatar }))

/** What members have asked since the school was started, the newest first. */
export const sentQuestions = remember('course questions', (): Question[] => [])

/** What waits for a teacher's answer. */
export const openQuestions = (call: Call): Question[] => sentQuestions(call).filter(({ replyContent }) => !replyContent)

/** Those of a member that have an answer by now. */
export const answeredQuestions = (call: Call, { userId }: Member): Question[] =>
  sentQuestions(call).filter(({ memberId, replyContent }) => memberId === userId && replyContent)

const pictures = (count = 0): string => Array.from({ length: count }, (_, index) => `/static/images/news/${index + 2}.svg`).join(',')

/** What a member had asked before. */
const earlierQuestions = rememberOfMember('earlier course questions', ({ questions = [], nickname = '' }, userId) =>
  questions.map(({ courseId, lesson, second, content, pictures: count, reply = '' }, index): Question => ({
    id: userId * 1000 + index,
    courseId,
    moduleId: lessonAt(courseId, lesson),
    content,
    memberId: userId,
    name: nickname,
    avatar: avatarOf(userId),
    createTime: evening(index + 1),
    img: pictures(count),
    questionTime: second,
    replyContent: reply,
  })),
)

/** The member's own, the newest first. */
export const ownQuestions = (call: Call, member: Member): Question[] => [
  ...sentQuestions(call).filter(({ memberId }) => memberId === member.userId),
  ...earlierQuestions(member),
]

/** Everybody reads them. Only who pays for a course has a teacher to ask. */
export function questionsOf(call: Call, course: Course, member?: Member): Question[] {
  const lessons = lessonsOf(course)
  const others = course.salePrice ? askedQuestions.filter(({ lesson }) => lessons[lesson - 1]) : []
  return [
    ...[...sentQuestions(call), ...(member ? earlierQuestions(member) : [])].filter(({ courseId }) => courseId === course.courseId),
    ...others.map(({ lesson, second, content, pictures: count, reply = '' }, index): Question => ({
      id: course.courseId * 10 + index,
      courseId: course.courseId,
      moduleId: lessons[lesson - 1]!.chapterId,
      content,
      memberId: index + 1,
      name: buyers[index]!,
      avatar: avatarOf(index),
      createTime: evening(index * 2 + 1),
      img: pictures(count),
      questionTime: second,
      replyContent: reply,
    })),
  ].sort((a, b) => b.createTime.localeCompare(a.createTime))
}

/** Those of the question bank that whoever owns the course may use. */
export function papersFor({ courseId, salePrice, subject, major }: Course) {
  // The yearly training has no subjects.
  const { subjectId } = subject ?? major.subjects[0] ?? {}
  return (salePrice && subjectId ? papersOf(subjectId) : [])
    .filter(({ paperType, questionIds, opens = 'course' }) => paperType === PAPER_TYPE.mock && questionIds.length && opens === 'course')
    .slice(0, 3)
    .map(({ id, name }) => ({ paperId: id, paperName: name, courseId }))
}

/** By this id the stages of a package name what is given with it. */
export const giftId = (meal: Course, gift: Course): number => meal.courseId * 100 + membersOf(meal).gifts.indexOf(gift) + 1

/** The stages of a package, as far as it has courses for them. */
export function stagesOf(meal: Course) {
  const { courses, gifts } = membersOf(meal)
  return stages
    .map(([name, classes], index) => ({
      name,
      rsId: meal.courseId * 10 + index + 1,
      sort: index + 1,
      courseIds: [
        ...courses.filter(({ className }) => classes.includes(className)).map(({ courseId }) => courseId),
        ...gifts.slice(0, index ? 0 : 1).map((gift) => giftId(meal, gift)),
      ].join(),
    }))
    .filter(({ courseIds }) => courseIds)
}
