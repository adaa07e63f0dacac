/*
 * Answers what a course page shows, which other years the course has, and where a lesson's video
 * plays from. The page is put together from many sources, and the member's rights, looked up once,
 * decide the status, the fields for owners and the links of the files. The play route goes its own
 * way: it finds the lesson, asks whether this caller is refused, notes the film and hands out
 * addresses with tickets.
 */
import { findMember } from '../../account/access'
import { mustSign } from '../../account/due-signatures'
import type { Member } from '../../account/members'
import type { Course } from '../../data/courses'
import { handouts, OWN_HANDOUT, promises, withOwnHandout } from '../../data/lessons'
import { number } from '../../fields'
import { noteFilm, progressOf, timesOf } from '../../learning/learning'
import { giftId, notesOf, papersFor, questionsOf, stagesOf } from '../../learning/study'
import { schoolOf, taughtAt } from '../../school/catalogue'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { bookInfo } from '../books'
import { regionOf, regionsOf } from '../course-regions'
import { courseRow, findCourse, lecturersOf, yearOf, yearsOf } from '../courses'
import { addressOf } from '../held-files'
import { saleOf } from '../lectures'
import { chaptersOf, findVideo, membersOf, owns, recordingOf, refusalOf, rightsTo, urlsOf } from '../lessons'
import { isFinal, lastDay, type Purchase } from '../purchases'
import { withTickets } from '../tickets'
import { evaluationRecords } from './evaluations'

const OWNED = 2
const GONE = 404

// What is special about a course.
const REGIONAL = 1
const TASK = 2

function courseAsked(call: Call): Course {
  const course = findCourse(number(call.data.courseId))
  // A course of a major that this school doesn't teach gets the same answer as one that doesn't
  // exist.
  if (!course || !taughtAt(schoolOf(call)).includes(course.major)) throw new Refusal(GONE, '课程不存在或已下架')
  return course
}

function memberRow(course: Course) {
  const { courseId, goodsId, courseName, icon, iconZfx } = courseRow(course)
  // A course without a subject, such as one for a whole major, is shown under subject 0.
  const { subjectId = 0, subjectName = '综合' } = course.subject ?? {}
  return {
    courseId,
    goodsId,
    courseName,
    icon,
    iconZfx,
    subjectId,
    subjectName,
    relateYear: String(yearOf(course)),
    totalTimes: timesOf(undefined, course).totalTimes,
    ...recordingOf(course),
  }
}

/** A course that is given with a package tells by itself how far its owner has come. */
const giftRow = (meal: Course, gift: Course, member?: Member) => ({
  ...memberRow(gift),
  relCourseId: giftId(meal, gift),
  ...(member && { learnProcess: progressOf(member, gift), ...timesOf(member, gift) }),
})

/** Where they lie is for who has bought the course. */
function filesOf(course: Course, isOwner: boolean) {
  // Others get the bare file name as the link, so the page can still list the handouts. Where
  // there is no subject, the major's name goes into the titles.
  const { courseId, subject, major } = course
  const own = withOwnHandout.includes(courseId) ? [['课堂讲义', OWN_HANDOUT] as const] : []
  return [...handouts, ...own].map(([name, file]) => ({
    name: name.replace('{subject}', subject?.subjectName ?? major.majorName),
    link: isOwner ? addressOf(course, file) : file,
  }))
}

/** What only its owner finds beside a course. */
function ownerFields(member: Member, course: Course, rights: Purchase[]) {
  // Without rights the end stays empty, as lastDay would take the maximum of nothing and get no
  // valid date. One final purchase is enough for downloads: of two bought 8 days and 1 day ago,
  // the older one allows them.
  return {
    agreementStatus: mustSign(member, rights) ? 1 : 0,
    validEndTime: rights.length ? lastDay(rights) : '',
    canDownload: rights.some(isFinal) ? 1 : 0,
    learnProces: progressOf(member, course),
    courseNotes: notesOf(member, course),
  }
}

const aboutText = ({ courseId, major, subject, className, hours }: Course): string => {
  const topic = subject?.subjectName ?? major.majorName
  // The remainder picks one of six pictures, always the same for a course: 110103 % 6 is 3, so it
  // shows 4.svg.
  return `<p><img src="/static/images/news/${(courseId % 6) + 1}.svg" alt=""></p>
<h3>这门课适合谁</h3>
<p>准备${major.majorName}考试、平时要上班、只能用零碎时间学习的你。从零开始也跟得上。</p>
<h3>你会学到</h3>
<ul><li>《${topic}》的整体框架，知道每一章在考什么</li><li>常考题型的解题步骤，做题不再靠感觉</li><li>一套自己的复习计划，考前心里有数</li></ul>
<h3>怎么上课</h3>
<p>${className}共 ${hours} 小时，每节课都不长，通勤路上就能听完一节。讲义可以下载打印，不懂的地方随时提问。</p>`
}

function courseInfo(call: Call, course: Course) {
  const { courses, lives, gifts } = membersOf(course)
  const member = findMember(call)
  const rights = rightsTo(member, course)
  const isOwner = owns(member, course)
  // The order counts, as later fields replace earlier ones: salePrice has to follow courseRow, or
  // the price of the chosen region would be lost. An unknown region falls back to the course's own
  // price. For anyone but the owner the fields of ownerFields are absent, not empty. A course that
  // is both task and regional is told as a task.
  return {
    ...courseRow(course),
    ...(member && isOwner && ownerFields(member, course, rights)),
    salePrice: regionOf(course, call.data.regionId)?.price ?? course.salePrice,
    regionList: regionsOf(course).map(({ id, name }) => ({ id, name })),
    useStatus: isOwner ? OWNED : 0,
    objectType: course.task ? TASK : course.regional ? REGIONAL : 0,
    relateYear: String(yearOf(course)),
    validText: '报名后365天',
    services: promises,
    teachers: lecturersOf(course).map((teacher) => ({ ...teacher, categories: undefined })),
    courseDetail: aboutText(course),
    // A package opens with the first of its courses.
    chapters: chaptersOf(courses[0] ?? course),
    specialtyId: course.major.specialtyId ?? course.major.majorId,
    courses: courses.map(memberRow),
    lives: lives.map(memberRow),
    relevanceCourses: gifts.map((gift) => giftRow(course, gift, member)),
    files: filesOf(course, isOwner),
    papers: papersFor(course),
    courseQuestion: questionsOf(call, course, member),
    mealSortList: stagesOf(course),
    ...(course.courseType === 6 && { courseFacesale: saleOf(call, course, member, isOwner), comments: evaluationRecords(call, course) }),
  }
}

/** One course with its lessons, and where their videos play from. */
export const routes: Routes = {
  'GET /api-pro/school/course/info': (call) => ok(bookInfo(call.data.courseId) ?? courseInfo(call, courseAsked(call))),

  'GET /api-pro/school/course/selectCourseRelevance': (call) => {
    // All years go out at once, so the total is simply the number of rows.
    const rows = yearsOf(courseAsked(call)).map((course) => ({
      courseId: course.courseId,
      goodsId: course.goodsId,
      relateYear: String(yearOf(course)),
    }))
    return { ...ok(), total: rows.length, rows }
  },

  'GET /api-pro/school/course/video/playUrls': (call) => {
    const lesson = findVideo(call.data.videoId)
    // One text stands for both cases, a video that isn't found and one that this caller may not
    // watch; an empty refusal lets the call through.
    const refusal = lesson ? refusalOf(call, lesson) : '视频不存在'
    if (!lesson || refusal) throw new Refusal(500, refusal)
    // Noted only after the refusal has been ruled out, so an attempt that is turned down doesn't
    // count as a film watched. A guest gets this far with a trial, and is passed on as undefined.
    noteFilm(findMember(call), lesson)
    return ok(withTickets(urlsOf(lesson)))
  },
}
