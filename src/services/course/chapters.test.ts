/*
 * Checks the rules that turn a course's chapter tree and a viewer into what the learner gets:
 * which lesson may be watched, which one starts or follows by itself, which live one is announced,
 * and what texts stand beside it. Small builders make the chapters, each laying its overrides over
 * the one it calls, and three viewers grow from guest to owner in the same way. The cases are
 * tables whose first column only names them; lessons are recognised by the ids given to the
 * builders.
 */
import { describe, expect, test } from 'vitest'
import type { Chapter } from '@/store/records'
import {
  directoryOf, firstLesson, isEmptyFor, liveNow, marksOf, nearestLive, nextLesson, playableLessons, progressText, refusal, type Viewer,
} from './chapters'

/**
 * `own` is spread last, so it wins over every default. Without it this is a lesson that has a
 * video but is neither a trial nor live.
 */
const chapter = (chapterId: number, own: Partial<Chapter> = {}): Chapter => ({
  chapterId, chapterName: `第${chapterId}节`, childrens: [], type: 1, videoId: chapterId, isAudition: 0, liveStatus: 0, ...own,
})
const trial = (id: number, own: Partial<Chapter> = {}): Chapter => chapter(id, { isAudition: 1, ...own })
/**
 * A trial unless `own` takes that back with `isAudition: 0`. In the cases below `liveStatus` 1 is
 * on the air, 2 still to come and 3 over.
 */
const live = (id: number, liveStatus: number, own: Partial<Chapter> = {}): Chapter => trial(id, { type: 3, videoId: null, liveStatus, ...own })
const section = (id: number, ...childrens: Chapter[]): Chapter => chapter(id, { videoId: null, childrens })

/**
 * `auditionType` as the cases use it: 0 opens trials to everybody, 1 to members only, 2 to nobody.
 */
const guest: Viewer = { isLogin: false, isOwner: false, auditionType: 0 }
const member: Viewer = { ...guest, isLogin: true }
const owner: Viewer = { ...member, isOwner: true }

// An empty reason means that the viewer may watch. Ownership outweighs `auditionType`: with 2 the
// member is refused even a trial, while the owner gets a lesson that isn't one.
test.each<[string, Chapter, Viewer, string]>([
  ['a guest, a trial', trial(1), guest, ''],
  ['a guest, any other lesson', chapter(1), guest, '购买课程后，才能学习哦'],
  ['a guest where trials are for members', trial(1), { ...guest, auditionType: 1 }, '登录后才能试听哦'],
  ['a member there', trial(1), { ...member, auditionType: 1 }, ''],
  ['anybody where there are no trials', trial(1), { ...member, auditionType: 2 }, '购买课程后，才能学习哦'],
  ['an owner there', chapter(1), { ...owner, auditionType: 2 }, ''],
])('who may watch: %s', (_, lesson, viewer, reason) => {
  expect(refusal(lesson, viewer)).toBe(reason)
})

/**
 * The first trial, 2, lies inside a section and after a locked lesson, so finding it takes both a
 * walk into `childrens` and a check of access.
 */
const course = [section(10, chapter(1), trial(2)), trial(3), chapter(4)]

// The last two columns are the wanted lesson and the one that starts. Wanting 4, a member falls
// back to trial 2, but an owner gets 4. A live lesson open to the viewer holds everything back,
// even the wanted 3; with `isAudition: 0` it doesn't.
test.each<[string, Chapter[], Viewer, number | undefined, number | undefined]>([
  ['the first trial', course, guest, undefined, 2],
  ['where a member has stopped', course, member, 3, 3],
  ['the first trial, when that lesson is no longer open', course, member, 4, 2],
  ['the first trial, when that lesson is gone', course, member, 99, 2],
  ['any lesson of an owner', course, owner, 4, 4],
  ['nothing for a guest where trials are for members', course, { ...guest, auditionType: 1 }, undefined, undefined],
  ['nothing beneath a live room', [...course, live(5, 1)], member, 3, undefined],
  ['a lesson, when the live one isn’t for them', [...course, live(5, 1, { isAudition: 0 })], member, 3, 3],
  ['a live lesson that has been recorded', [live(5, 3, { ccVideoId: 'c' })], guest, undefined, 5],
  ['no article', [trial(5, { type: 4 }), trial(6)], guest, undefined, undefined],
])('what starts by itself: %s', (_, chapters, viewer, wanted, started) => {
  expect(firstLesson(chapters, viewer, wanted)?.chapterId).toBe(started)
})

describe('after a lesson', () => {
  // Trials with a video are 1, 4 and 5: 2 is no trial, 3 has neither kind of video, and 4 counts
  // through `ccVideoId` alone. So 4 follows 1, and nothing follows 5.
  const lessons = [section(10, trial(1), chapter(2)), trial(3, { videoId: null }), trial(4, { videoId: null, ccVideoId: 'c' }), trial(5)]
  test.each([[1, 4], [5, undefined], [99, 4]])('%i follows %s among the trials with a video', (current, next) => {
    expect(nextLesson(playableLessons(lessons, false), current)?.chapterId).toBe(next)
  })
  test('an owner goes on with all of them', () => {
    expect(nextLesson(playableLessons(lessons, true), 1)?.chapterId).toBe(2)
  })
})

describe('live lessons', () => {
  // Listed before `sooner` in the cases though it begins a day after it, so that taking the first
  // in order would fail.
  const later = live(1, 2, { liveStartTime: '2027-03-02 19:30:00' })
  const sooner = live(2, 2, { liveStartTime: '2027-03-01 19:30:00' })
  const now = live(3, 1, { liveStartTime: '2027-02-01 19:30:00' })

  test.each<[string, Chapter[], number | undefined]>([
    ['the one on the air', [later, section(10, sooner, now)], 3],
    ['the next to begin', [section(10, live(4, 3), later), section(11, sooner)], 2],
    ['one on the air that has a video already', [trial(6), live(5, 1, { ccVideoId: 'c' })], 5],
    ['none that is over', [live(4, 3), live(5, 3, { ccVideoId: 'c' }), trial(6)], undefined],
  ])('are announced: %s', (_, chapters, id) => {
    expect(nearestLive(chapters)?.chapterId).toBe(id)
  })

  // Only top-level ids are compared. The announced lesson leaves the top level, but a section that
  // holds it stays, and so does a second lesson on the air.
  test.each<[string, Chapter[], number[]]>([
    ['above the directory', [now, later, trial(6)], [1, 6]],
    ['in their section too', [later, section(10, now)], [1, 10]],
    ['in the directory, when another one shows above it', [now, live(4, 1, { ccVideoId: 'c' })], [4]],
  ])('on the air show %s', (_, chapters, listed) => {
    expect(directoryOf(chapters).map(({ chapterId }) => chapterId)).toEqual(listed)
  })

  // Locked lessons still fill a course; a lone live lesson that the viewer may not enter doesn't.
  test.each<[string, Chapter[], Viewer, boolean]>([
    ['without lessons', [], owner, true],
    ['of locked lessons', [chapter(1)], guest, false],
    ['of one that they can watch now', [live(5, 1, { ccVideoId: 'c' })], guest, false],
    ['of one on the air for others', [live(5, 1, { isAudition: 0 })], guest, true],
  ])('a course %s: is it empty?', (_, chapters, viewer, isEmpty) => {
    expect(isEmptyFor(chapters, viewer)).toBe(isEmpty)
  })

  test('take only those along who may watch them', () => {
    expect(liveNow([section(10, now)], guest)?.chapterId).toBe(3)
    expect(liveNow([now], { ...guest, auditionType: 1 })).toBeUndefined()
  })
})

const replay = live(5, 3, { records: [{ id: 1, recordStatus: 1 }] })

// The order of the texts counts too. An owner never sees the trial mark, and a replay closed to
// the viewer gets no mark at all.
test.each<[string, Chapter, Viewer, string[]]>([
  ['a trial on the air', live(5, 1), guest, ['试听', '直播中']],
  ['the same to its owner', live(5, 1), owner, ['直播中']],
  ['one to come', live(5, 2, { isAudition: 0, liveTimeText: '03-01 19:30' }), guest, ['03-01 19:30开播']],
  ['a replay', replay, guest, ['试听', '回放']],
  ['the same at a school without trials', replay, { ...member, auditionType: 2 }, []],
  ['the same to its owner there', replay, { ...owner, auditionType: 2 }, ['回放']],
  ['one that is over', live(5, 3, { isAudition: 0 }), guest, ['已结束']],
])('what stands beside a lesson’s name: %s', (_, lesson, viewer, texts) => {
  expect(marksOf(lesson, viewer).map(({ text }) => text)).toEqual(texts)
})

// `playProcess` alone decides: 100 reads as learnt even with a `playTime` of 0, 0 reads as not
// begun, and without it the text is empty.
test.each([
  [{ playTime: 300, playProcess: 40 }, '已学40%'],
  [{ playTime: 0, playProcess: 0 }, '未学'],
  [{ playTime: 0, playProcess: 100 }, '已学100%'],
  [{ playTime: 300 }, ''],
  [undefined, ''],
])('a record %j reads "%s"', (record, text) => {
  expect(progressText(record)).toBe(text)
})
