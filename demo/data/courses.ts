import type { ActivityType } from './activities'
import { lines, type CourseType, type Line } from './course-lines'
import { categories, type Major, type Subject } from './majors'
import { publicYears } from './public-courses'
import { provinces, specialties } from './self-study'

/** The courses of every major. A course's id is its major's id and two more digits. */

export interface Course {
  courseId: number
  /** The product that sells it, and perhaps other classes with it. */
  goodsId: number
  courseName: string
  courseType: CourseType
  className: string
  major: Major
  /** Missing when the course covers them all. */
  subject?: Subject
  /** What its cover shows: a file of `covers`. */
  picture: string
  hours: number
  salePrice: number
  primaryPrice: number
  /** A live lesson or lecture: days from today and time of day; day 0 is the one that runs now. A lecture may have no date yet. */
  day?: number
  clock?: string
  place?: string
  /** No places left. */
  full?: true
  /** That of the year before is still there. */
  yearly?: true
  /** Its lessons are still to be recorded. */
  renewed?: true
  activities?: ActivityType[]
  task?: true
  regional?: true
  /** Comes with a contract to sign. */
  contracted?: true
  /** Comes with an agreement to sign, which lets its buyer study it anew so many times. */
  restudies?: number
  /** This year's, of one that was taught last year. */
  newest?: Course
}

/** Lies between the ids of a course in two years. */
const YEAR_BEFORE = 900_000_000

const subjectPictures = ['book', 'notes', 'target', 'map', 'search']

function pictureOf({ type, picture }: Line, { subjects, cover }: Major, subject?: Subject): string {
  if (picture) return picture
  if (type === 2) return 'live'
  if (type === 6) return 'lecture'
  if (type === 7) return 'notes'
  return subject ? subjectPictures[subjects.indexOf(subject) % subjectPictures.length]! : cover
}

/** Prices end in 9, list prices in 0. */
const price = (yuan: number): number => (yuan ? Math.round(yuan / 10) * 10 - 1 : 0)

const provinceOf = ({ ancestors }: Major): string => provinces.find(({ value }) => ancestors?.split(',')[2] === String(value))?.label ?? ''

/** Majors take turns, so that not all of them are on the air at once; so do the subjects of one, day by day. */
function dayOf({ type, day, subject: about }: Line, major: Major, subject?: Subject): number | undefined {
  if (day === undefined || type !== 2) return day
  const turn = day < 0 ? 0 : (major.majorId - 1) % 5
  return day + turn + (about === 'each' ? major.subjects.indexOf(subject!) : 0)
}

function coursesOf(major: Major): Course[] {
  const planned = lines[major.kind].flatMap((line): [Line, Subject | undefined][] =>
    line.subject === 'each'
      ? major.subjects.map((subject) => [line, subject])
      : [[line, line.subject === undefined ? undefined : major.subjects[line.subject]]],
  )
  return planned.map(([line, subject], index) => {
    const courseId = major.majorId * 100 + index + 1
    const { type: courseType, className, hours, clock, place, full, yearly, renewed, sibling, activities, task, regional, contracted, restudies } = line
    const salePrice = price(major.price * line.share)
    return {
      courseId, courseType, className, hours, clock, place, full, yearly, renewed, activities, task, regional, contracted, restudies, major, subject,
      salePrice,
      day: dayOf(line, major, subject),
      goodsId: 7_000_000_000 + courseId - (sibling ? 1 : 0),
      courseName: line.name
        .replace('{province}', provinceOf(major))
        .replace('{major}', major.majorName)
        .replace('{subject}', subject?.subjectName ?? ''),
      picture: pictureOf(line, major, subject),
      primaryPrice: salePrice ? Math.ceil((salePrice * 1.4) / 10) * 10 : hours * 30,
    }
  })
}

export const courses: Course[] = [...categories.flatMap((category) => category.majors), ...specialties, ...publicYears].flatMap(coursesOf)

/** Last year's, which no list shows any more. */
export const formerCourses: Course[] = courses
  .filter(({ yearly }) => yearly)
  .map((newest) => {
    const { courseId, goodsId } = newest
    return { ...newest, newest, renewed: undefined, courseId: YEAR_BEFORE + courseId, goodsId: YEAR_BEFORE + goodsId }
  })
