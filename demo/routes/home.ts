/*
 * Answers the lists of the home page (courses, live lessons, news, teachers) and finds the
 * province for a position. Handlers take the school and major from the call, choose entries from
 * the fixed data, and shape them with the row functions. From `state` they need only the members,
 * to tell who is asking and what is booked. Nothing here changes data, so the calls can come in
 * any order.
 */
import { findMember } from '../access'
import { categoriesOf, findMajor, schoolOf } from '../catalogue'
import { courseRow, findCourses, teachersOf, type Learner } from '../courses'
import { addDays, dateTimeText, daysFromNow, nextYearly } from '../dates'
import { number, same } from '../fields'
import { ok, type Call, type Routes } from '../http'
import type { State } from '../state'
import type { CourseType } from '../data/courses'
import type { Major } from '../data/majors'
import { generalNews, majorNews, type Article } from '../data/news'
import { provinceSeats } from '../data/provinces'
import type { School } from '../data/schools'
import { teachers, type Teacher } from '../data/teachers'

/** How many rows a top list has: fewer on the home page. */
const TOP = { home: 6, elsewhere: 8 }

/**
 * A count that is missing or 0 gives the default, so a caller can't ask for an empty list.
 */
const limit = ({ data }: Call, name: string, otherwise: number): number => number(data[name]) || otherwise

/** The courses most in demand, of one major or of the whole school; packages come before single classes. */
function topCourses(state: State, call: Call, major: Major | undefined) {
  const type = number(call.data.courseType)
  // Their order matters as well as their content: the sort below ranks rows by their place in this
  // array. A single requested type leaves `useNum` alone to decide.
  const types: CourseType[] = type ? [type as CourseType] : [5, 1]
  const learner = learnerOf(state, call)
  const rows = findCourses(schoolOf(call), major, types).map((course) => courseRow(course, learner))
  rows.sort((a, b) => types.indexOf(a.courseType) - types.indexOf(b.courseType) || b.useNum - a.useNum)
  return ok(rows.slice(0, same(call.data.homePage, 1) ? TOP.home : TOP.elsewhere))
}

/** Without a token `userId` tells nothing but which lessons to mark as booked. */
function learnerOf(state: State, call: Call): Learner | undefined {
  const named = state.members.get(number(call.data.userId))
  // The token's member comes first, and `userId` is used only when there is none. If neither finds
  // anyone, the rows are made without a learner.
  return findMember(state, call) ?? (named && { bookings: named.bookings, courses: [] })
}

function newsRow(article: Article, newsId: number, major?: Major) {
  // The year is that of the major's next exam day, so the texts move on by themselves. Without a
  // major both placeholders are replaced by nothing, which leaves general articles to do without
  // them.
  const year = major ? nextYearly(major.examDay).getFullYear() : ''
  const fill = (words: string): string => words.replaceAll('{major}', major?.majorName ?? '').replaceAll('{year}', String(year))
  const picUrl = `/static/images/news/${article.picture}.svg`
  // `createTime` counts back from 09:30 today, so an article with `daysAgo` 2 stays two days old
  // whenever it is asked for.
  return {
    newsId,
    title: fill(article.title),
    memo: fill(article.memo),
    picUrl,
    createTime: dateTimeText(addDays(daysFromNow(0, '09:30'), -article.daysAgo)),
    readNum: article.readNum,
    remark: `<p><img src="${picUrl}" alt=""></p>` + article.paragraphs.map((paragraph) => `<p>${fill(paragraph)}</p>`).join(''),
  }
}

/**
 * Major 1401 gets ids 14011, 14012 and so on, while general articles count from 1. An eleventh
 * article for a major would take the first id of the next major number. The major's news comes
 * first, so a short list drops general news before it.
 */
const newsAbout = (major: Major | undefined) => [
  ...(major ? majorNews.map((article, index) => newsRow(article, major.majorId * 10 + index + 1, major)) : []),
  ...generalNews.map((article, index) => newsRow(article, index + 1)),
]

/**
 * `categories` is taken out here so that it doesn't reach the answer. It only serves to pick
 * majors, and only from those that this school offers.
 */
function teacherRow({ categories, ...teacher }: Teacher, school: School) {
  const majors = categoriesOf(school).filter(({ value }) => categories.includes(value)).flatMap((category) => category.majors)
  // Majors can share a name; the set keeps the first of each, so the cut to three leaves three
  // different names.
  const names = new Set(majors.map(({ majorName }) => majorName))
  return { ...teacher, majorList: [...names].slice(0, 3).map((majorName) => ({ majorName })) }
}

function provinceAt(latitude: number, longitude: number): string {
  // Measured in plain degrees, not kilometres: 3 of latitude and 4 of longitude make 5. That is
  // enough to compare seats and for the limit of 15 below, which is in degrees too.
  const distance = ([, lat, lng]: (typeof provinceSeats)[number]): number => Math.hypot(lat - latitude, lng - longitude)
  // On a tie the earlier seat stays. There is no starting value, so an empty `provinceSeats` would
  // throw.
  const nearest = provinceSeats.reduce((best, seat) => (distance(seat) < distance(best) ? seat : best))
  // Farther off than any place in the country is from its capital.
  return distance(nearest) < 15 ? nearest[0] : ''
}

export const homeRoutes = (state: State): Routes => ({
  'GET /api-pro/school/course/tops': (call) => topCourses(state, call, findMajor(call.data.majorId)),

  'GET /api-pro/school/course/zk/tops': (call) => {
    const specialty = findMajor(call.data.regionCategoryId)
    // `topCourses` takes a missing major as the whole school, so an unknown specialty has to be
    // answered here with an empty list.
    return specialty ? topCourses(state, call, specialty) : ok([])
  },

  'GET /api-pro/school/course/selectLatelyLiveList': (call) => {
    const learner = learnerOf(state, call)
    const rows = findCourses(schoolOf(call), findMajor(call.data.majorId), [2])
      .map((course) => courseRow(course, learner))
      .sort((a, b) => a.liveStartTime!.localeCompare(b.liveStartTime!))
    // `total` is taken before the cut: 30 lessons with no `topSize` give a total of 30 and 20
    // rows.
    return { ...ok(), total: rows.length, rows: rows.slice(0, limit(call, 'topSize', 20)) }
  },

  'GET /api-pro/school/org/news/hot/list': (call) =>
    ok(newsAbout(findMajor(call.data.majorId)).slice(0, limit(call, 'pageSize', 10))),

  'GET /api-pro/school/teacher/top/list': (call) => {
    const school = schoolOf(call)
    const major = findMajor(call.data.majorId)
    // One shared category is enough to count as staff. This list serves calls without a major;
    // with one, `teachersOf` chooses instead.
    const staff = teachers.filter(({ categories }) => categories.some((value) => school.categories.includes(value)))
    const chosen = major ? teachersOf(major) : staff
    return ok(chosen.slice(0, limit(call, 'pageSize', 10)).map((teacher) => teacherRow(teacher, school)))
  },

  'GET /api-pro/common/getAddressInfoByLngAndLat': ({ data }) =>
    ok({ province: provinceAt(number(data.latitude), number(data.longitude)) }),
})
