/*
 * Plays through what members do with a course: watch it, fill in its form, write notes and
 * questions, and evaluate it. A test makes its own people by memberLike, which copies a kind of
 * member and logs in, so that what is written can be counted exactly. Most checks write through
 * one route and read through another, to show that both tell the same. Within a test the order of
 * the calls matters, since later numbers build on earlier writes.
 */
import { describe, expect, it } from 'vitest'
import { PASSWORD, type Who } from '../../data/members'
import { address, ask, askToken } from '../../testing'

const INFO = 'GET /api-pro/school/course/info'
const URLS = 'GET /api-pro/school/course/video/playUrls'
const FORM = 'GET /api-pro/school/member/courseForm/query'
const SAVE = 'POST /api-pro/school/member/material/save'
const NOTE = 'PUT /api-pro/school/member/courseNotes/add'
const QUESTION = 'PUT /api-pro/school/member/courseQuestion/add'
const MY_NOTES = 'GET /api-pro/school/course/video/notes'
const MY_QUESTIONS = 'GET /api-pro/school/member/courseQuestion/myList'
const UNREAD = 'GET /api-pro/school/member/courseQuestion/myUnreadCount'
const SUMMARY = 'GET /api-pro/school/member/video/summary'
const LAST = 'GET /api-pro/school/member/getLastVideoLog'
const OWN = 'GET /api-pro/school/member/getMyCourse'
const REPORT = 'POST /api-pro/school/member/videoLog/addVideoLog'
const EVALUATIONS = 'GET /api-pro/school/course/courseComment/list'
const MY_EVALUATIONS = 'GET /api-pro/school/member/courseComment/getMyComments'
const EVALUATE = 'PUT /api-pro/school/member/courseComment/add'

const PACKAGE = 110101
/**
 * What the owner has of these differs: CLASS is valid and can't be given back any more, NEW is
 * valid but can still be given back, and EXPIRED has run out.
 */
const CLASS = 110103
const WITH_FORM = 110403
const NEW = 110404
const EXPIRED = 110405

/** The third lesson is no trial. */
const lockedIn = (courseId: number): number => courseId * 100 + 3

/** Somebody like that person: what they do is seen by no other test. */
async function memberLike(who: Who) {
  const { account, nickname } = (await ask('POST /demo/people', { like: who })).body
  const { access_token: token, user_id: userId } = await askToken({ grant_type: 'password', userName: account, password: PASSWORD })
  // Puts the member's id into whatever is sent, unless the data brings another. It returns just
  // the body, so the codes checked below are those in the answer, not the HTTP status.
  const send = async (route: string, data: object = {}) => (await ask(route, { userId, ...data }, { token })).body
  return { nickname, token, userId, send, infoOf: async (courseId: number) => (await send(INFO, { courseId })).data }
}

it('lets a course be studied as long as it is valid, and its lessons be kept once it can’t be given back', async () => {
  const { send, infoOf } = await memberLike('owner')
  const seen = await Promise.all(
    [CLASS, NEW, EXPIRED].map(async (courseId) => {
      const { useStatus, canDownload } = await infoOf(courseId)
      // A video's id is its lesson's with a 0 behind it: for course 110103 the third lesson is
      // 11010303 and its video 110103030. A trial would play for anyone, and so would prove
      // nothing here.
      const { code } = await send(URLS, { videoId: lockedIn(courseId) * 10 })
      return { useStatus, canDownload, code }
    }),
  )
  // The expired course has no canDownload at all, as that field is told to owners alone. For its
  // page and its videos, it is as if it had never been bought.
  expect(seen).toEqual([{ useStatus: 2, canDownload: 1, code: 200 }, { useStatus: 2, canDownload: 0, code: 200 }, { useStatus: 0, code: 500 }])
  const { rows } = await send(OWN)
  // In the member's own list the expired course stays, marked as no longer valid.
  expect(rows.filter(({ isValid }: { isValid: number }) => !isValid)).toMatchObject([{ courseId: EXPIRED }])
})

it('plays each lesson of a course with hundreds', async () => {
  const { send, infoOf } = await memberLike('owner')
  const lessons = (await infoOf(110151)).chapters.flatMap(({ childrens }: { childrens: object[] }) => childrens)
  // Ids must stay apart in a long course too. By the rule of course id * 100 + number, lesson 100
  // of 110151 would get 11015200, which lies in the range of course 110152.
  expect(new Set(lessons.map(({ chapterId }: { chapterId: number }) => chapterId)).size).toBe(lessons.length)
  expect(lessons.length).toBeGreaterThan(300)
  // Tries the 99th and the 100th lesson, on both sides of the step to three digits, and the last
  // one.
  for (const { videoId } of [lessons[98], lessons[99], lessons.at(-1)]) expect((await send(URLS, { videoId })).code).toBe(200)
})

it('tells of each course how much has been watched, the last one first', async () => {
  const { send, infoOf, userId } = await memberLike('owner')
  // Kept to compare with later: what the member has already watched must still be there,
  // unchanged, behind the new course.
  const before = (await send(SUMMARY, { courseId: PACKAGE })).data
  expect(before[0].courseId).toBe(CLASS)
  expect((await send(LAST)).data).toMatchObject({ courseId: CLASS, playTime: 307, learnProcess: before[0].learnProcess })

  const other = 110104
  // Sent one after the other, so that it is certain which report is the last. The package is named
  // as well, and getLastVideoLog has to give it back, as text.
  for (const lesson of [3, 5]) await send(REPORT, { memberId: userId, moduleId: other * 100 + lesson, playTime: 120, countTimePlay: 60, mealId: PACKAGE })
  const after = (await send(SUMMARY, { courseId: PACKAGE })).data
  // 240 is the sum of the two positions, 120 + 120, and not of the counted times, which would give
  // 60 + 60 = 120.
  expect(after).toEqual([expect.objectContaining({ courseId: other, learnTimes: 240 }), ...before])
  expect(after[0].learnProcess).toBeGreaterThan(10)
  expect((await send(LAST)).data).toMatchObject({ courseId: other, mealId: String(PACKAGE), learnProcess: after[0].learnProcess })
  expect((await infoOf(other)).learnProces).toBe(after[0].learnProcess)
  // A long course weighs more than a short one.
  const { learnProces, courses, relevanceCourses } = await infoOf(PACKAGE)
  const sum = (rows: Record<string, number>[], name: string): number => rows.reduce((all, row) => all + row[name]!, 0)
  // The package's progress is time watched divided by the time of all its courses and gifts, not
  // the mean of their percentages. Two digits allow a difference below 0.005, which leaves room
  // for rounding to whole percent.
  expect(learnProces / 100).toBeCloseTo(sum(after, 'learnTimes') / sum([...courses, ...relevanceCourses], 'totalTimes'), 2)
})

it('divides a package into stages of courses that it has or gives, in two years', async () => {
  const { infoOf } = await memberLike('owner')
  const { mealSortList, courses, relevanceCourses } = await infoOf(PACKAGE)
  // Stages name a gift by its relCourseId. Ordinary courses have no such field, so their courseId
  // stands in. The ids become text because a stage lists them in one string, parted by commas.
  const ids = [...courses, ...relevanceCourses].map(({ courseId, relCourseId = courseId }: Record<string, number>) => String(relCourseId))
  expect(mealSortList.length).toBeGreaterThan(1)
  for (const { courseIds } of mealSortList) expect(ids).toEqual(expect.arrayContaining(courseIds.split(',')))
  // Both years must appear among the package's courses, neither one nor three.
  expect(new Set(courses.map(({ relateYear }: { relateYear: string }) => relateYear)).size).toBe(2)
})

it('asks for a course’s form until it has been filled in, and not for it in a package', async () => {
  const { send } = await memberLike('owner')
  const formOf = async (courseId: number) => (await send(FORM, { cId: courseId, courseId })).data
  expect(await formOf(PACKAGE)).toEqual({})
  const { fId, content } = await formOf(WITH_FORM)
  // The form's content is JSON in a string, and the __vModel__ of a field is the key under which
  // its answer is sent.
  const keys = JSON.parse(content).fields.map((field: { __vModel__: string }) => field.__vModel__)
  const save = async (values: object, formId = fId) => (await send(SAVE, { dataId: WITH_FORM, formId, formJson: JSON.stringify(values), dataType: 2 })).code
  // Two ways to fail: no answers for the right form, and good answers for a form with another id.
  expect([await save({}), await save({ [keys[0]]: '中建三局', [keys[1]]: 2 }, fId + 1)]).toEqual([500, 500])
  // The failed attempts must not count as filled in, so the same form is still asked for. After
  // the one that succeeds, the answer is an empty object.
  expect((await formOf(WITH_FORM)).fId).toBe(fId)
  expect(await save({ [keys[0]]: '中建三局', [keys[1]]: 2 })).toBe(200)
  expect(await formOf(WITH_FORM)).toEqual({})
})

describe('beside a lesson', () => {
  // A lesson that is no trial, so that writing beside it depends on owning the course.
  const moduleId = lockedIn(CLASS)

  it('notes are one’s own, questions everybody’s', async () => {
    // Both are copies of the same owner and begin with equally many notes. That is why the reader
    // must have exactly one fewer once the writer has added one.
    const [writer, reader] = [await memberLike('owner'), await memberLike('owner')]
    await writer.send(NOTE, { courseId: CLASS, moduleId, content: '公式先背条件', notesTime: 17, isHard: '1' })
    await writer.send(QUESTION, { courseId: CLASS, moduleId, content: '为什么除以二？', questionTime: 21, type: 1 })
    const [own, others] = [await writer.infoOf(CLASS), await reader.infoOf(CLASS)]
    // The new note comes first. isHard is sent as text and comes back as a number, and the name is
    // that of the copy, not of the person copied.
    expect(own.courseNotes[0]).toMatchObject({ content: '公式先背条件', moduleId, notesTime: 17, isHard: 1, name: writer.nickname })
    expect(others.courseNotes).toHaveLength(own.courseNotes.length - 1)
    expect(others.courseQuestion[0]).toMatchObject({ content: '为什么除以二？', moduleId, questionTime: 21, memberId: writer.userId })
  })

  it('all that a member has written is listed for them alone, also what belongs to no course that plays', async () => {
    const { send, infoOf, nickname, userId } = await memberLike('daily')
    const other = await memberLike('owner')
    // The count has to be asked before the list, because opening the list marks the answers as
    // read: 3 before, 0 after.
    expect((await send(UNREAD)).data).toBe(3)
    const questions = (await send(MY_QUESTIONS, { pageSize: 50 })).rows
    expect((await send(UNREAD)).data).toBe(0)
    expect(new Set(questions.map(({ userName }: { userName: string }) => userName))).toEqual(new Set([nickname]))
    expect((await other.send(MY_QUESTIONS)).total).toBe(0)

    const asked = (rows: Record<string, unknown>[]): unknown[] => rows.map(({ content }) => content)
    const beside = (await infoOf(CLASS)).courseQuestion.filter(({ memberId }: { memberId: number }) => memberId === userId)
    // With a single question the comparison of the two orders below would say nothing.
    expect(beside.length).toBeGreaterThan(1)
    expect(asked(beside)).toEqual(asked(questions.filter(({ courseId }: { courseId: number }) => courseId === CLASS)))

    const notes = (await send(MY_NOTES, { specialtyId: 1101, pageSize: 50 })).rows
    // One note belongs to no course, and must be listed all the same.
    expect(notes.filter(({ courseId }: { courseId: unknown }) => !courseId)).toHaveLength(1)
    const ofSubject = await send(MY_NOTES, { specialtyId: 1101, subjectId: 11012 })
    expect(ofSubject.total).toBeGreaterThan(0)
    // Above none and below all: the subject has to narrow the list without emptying it.
    expect(ofSubject.total).toBeLessThan(notes.length)
  })

  it('nobody writes who may not watch it', async () => {
    const { send, infoOf } = await memberLike('learner')
    const answers = await Promise.all([NOTE, QUESTION].map((route) => send(route, { courseId: CLASS, moduleId, content: '有人吗' })))
    expect(answers.map(({ code }) => code)).toEqual([500, 500])
    // The notes are missing altogether, not an empty list, since this member doesn't own the
    // course.
    expect((await infoOf(CLASS)).courseNotes).toBeUndefined()
  })

  it('a question shows the pictures that have been uploaded for it, and no others', async () => {
    const { send, infoOf, token, userId } = await memberLike('owner')
    const upload = async (headers?: HeadersInit) => {
      const body = new FormData()
      // The percent sign is there on purpose: if the answer held the name unencoded,
      // decodeURIComponent would throw on it below.
      body.append('file', new File([new Uint8Array(50)], '100%.png', { type: 'image/png' }))
      body.append('userId', String(userId))
      // No content type is set here, as fetch has to write it itself, with the boundary of the
      // form.
      const answer = await fetch(`${address}/api-pro/common/uploadIcon`, { method: 'POST', body, headers })
      return JSON.parse(decodeURIComponent(await answer.text()))
    }
    expect((await upload()).code).toBe(401)
    const img = (await upload({ authorization: `Bearer ${token}` })).data
    // Uploaded but not yet part of a question, the picture opens to nobody without a token. Once a
    // question shows it, the same address does open.
    expect((await fetch(img)).status).toBe(403)
    const question = { courseId: CLASS, moduleId, content: '看图' }
    expect((await send(QUESTION, { ...question, img: [img, img].join(',') })).code).toBe(200)
    expect((await fetch(img)).headers.get('content-type')).toBe('image/png')
    expect((await send(QUESTION, { ...question, img: 'http://elsewhere.example/a.png?b' })).code).toBe(400)
    // Two pictures were accepted above, four are too many, even though it is the same one each
    // time.
    expect((await send(QUESTION, { ...question, img: [img, img, img, img].join(',') })).code).toBe(400)
    // The newest question is still the one with two pictures, so the two refused ones were not
    // kept.
    expect((await infoOf(CLASS)).courseQuestion[0].img).toBe(`${img},${img}`)
  })
})

it('takes one evaluation from each owner of a course', async () => {
  const { send, nickname } = await memberLike('owner')
  const own = async () => (await send(MY_EVALUATIONS, { courseId: CLASS })).data
  const evaluate = async (data: object) => (await send(EVALUATE, { courseId: CLASS, grade: 1, content: '太快了', ...data })).code
  const { total } = await send(EVALUATIONS, { courseId: CLASS })
  const { averageGrade, myComments } = await own()
  expect([total, myComments]).toEqual([23, []])

  // Who had the course but has it no longer is refused like somebody who never owned it.
  expect(await evaluate({ courseId: EXPIRED })).toBe(500)
  // Grades above the range, grades that aren't whole and empty texts are turned down with 400.
  // They don't use up the one evaluation, as the next call succeeds.
  expect([await evaluate({ grade: 6 }), await evaluate({ grade: 2.5 }), await evaluate({ content: '' })]).toEqual([400, 400, 400])
  // These two must run in this order: the first is taken, and the second is refused although it is
  // valid in itself.
  expect([await evaluate({}), await evaluate({ grade: 5 })]).toEqual([200, 500])
  expect((await own()).myComments).toMatchObject([{ name: nickname, grade: 1, content: '太快了' }])
  expect((await own()).averageGrade).toBeLessThan(averageGrade)
  // There were 23 evaluations and now there are 24: two pages of 10 leave 4 for the third. A
  // refused one that had been kept would make it 5.
  const { rows } = await send(EVALUATIONS, { courseId: CLASS, pageNum: 3, pageSize: 10 })
  expect(rows).toHaveLength(4)
})
