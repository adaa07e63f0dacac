import { categories, type Major, type Subject } from './majors'
import { specialties } from './self-study'

/** What every major is taught with. A course's id is its major's id and two more digits. */

export type CourseType = 1 | 2 | 4 | 5 | 6

export interface Course {
  courseId: number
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
  /** A live lesson or lecture: days from today and time of day; day 0 is the lesson that is on the air now. */
  day?: number
  clock?: string
  place?: string
}

interface Line {
  type: CourseType
  /** {major}, {subject} and {year} are filled in. */
  name: string
  className: string
  hours: number
  /** Part of the package price; 0 is free. */
  share: number
  /** One course for each subject, or about the subject at this position. */
  subject?: 'each' | number
  /** On the cover; else the exam's own, or one for each subject. */
  picture?: string
  day?: number
  clock?: string
  place?: string
}

const lives: Line[] = [
  { type: 2, picture: 'live', name: '《{subject}》高频考点直播串讲', className: '直播课', hours: 2, share: 0.03, subject: 0, day: 0, clock: '19:30' },
  { type: 2, picture: 'live', name: '{major}考情分析与备考规划', className: '公开课', hours: 2, share: 0, day: 1, clock: '19:30' },
  { type: 2, picture: 'live', name: '《{subject}》真题精讲直播', className: '直播课', hours: 2, share: 0.03, subject: 1, day: 2, clock: '20:00' },
  { type: 2, picture: 'live', name: '{major}晚间答疑：本周错题一起过', className: '答疑课', hours: 1, share: 0, day: 4, clock: '19:30' },
  { type: 2, picture: 'live', name: '《{subject}》易错题直播特训', className: '直播课', hours: 2, share: 0.03, subject: 0, day: 7, clock: '14:00' },
]

const lines: Record<Major['kind'], Line[]> = {
  exam: [
    { type: 5, name: '{year}年{major}全科通关套餐', className: '通关班', hours: 260, share: 1 },
    { type: 5, picture: 'support', name: '{year}年{major}护航套餐（含督学与答疑）', className: '护航班', hours: 320, share: 1.5 },
    { type: 1, name: '{year}年{major}《{subject}》精讲班', className: '精讲班', hours: 48, share: 0.3, subject: 'each' },
    { type: 1, picture: 'first', name: '{major}零基础入门课', className: '公开课', hours: 6, share: 0 },
    ...lives,
    { type: 6, picture: 'lecture', name: '{major}考前集训面授课', className: '面授课', hours: 12, share: 0.4, day: 16, clock: '09:00', place: '长沙市岳麓区学习中心三楼301教室' },
    { type: 6, picture: 'lecture', name: '公开讲座：上班族怎样备考{major}', className: '公开讲座', hours: 2, share: 0, day: 9, clock: '14:30', place: '长沙市岳麓区学习中心一楼报告厅' },
  ],
  job: [
    { type: 5, name: '{major}取证全程班', className: '取证班', hours: 80, share: 1 },
    { type: 1, name: '{major}《{subject}》考点速学', className: '速学班', hours: 20, share: 0.4, subject: 'each' },
    { type: 1, picture: 'first', name: '{major}岗位认知第一课', className: '公开课', hours: 3, share: 0 },
    ...lives.slice(0, 4),
    { type: 6, picture: 'lecture', name: '{major}实操演练面授课', className: '面授课', hours: 8, share: 0.6, day: 12, clock: '09:00', place: '武汉市江岸区实训基地二号楼' },
  ],
  'self-study': [
    { type: 5, name: '{major}学历无忧套餐', className: '全科班', hours: 220, share: 1 },
    { type: 1, name: '自考《{subject}》精讲串讲班', className: '精讲班', hours: 30, share: 0.2, subject: 'each' },
    { type: 1, picture: 'first', name: '自考第一步：报考与计划', className: '公开课', hours: 2, share: 0 },
    ...lives.slice(1, 4),
    { type: 6, picture: 'lecture', name: '{major}考前面授串讲', className: '面授课', hours: 6, share: 0.2, day: 20, clock: '09:00', place: '长沙市天心区助学中心205教室' },
  ],
}

const subjectPictures = ['book', 'notes', 'target', 'map', 'search']

/** Prices end in 9, list prices in 0. */
const price = (yuan: number): number => (yuan ? Math.round(yuan / 10) * 10 - 1 : 0)

function coursesOf(major: Major): Course[] {
  const planned = lines[major.kind].flatMap((line): [Line, Subject | undefined][] =>
    line.subject === 'each'
      ? major.subjects.map((subject) => [line, subject])
      : [[line, line.subject === undefined ? undefined : major.subjects[line.subject]]],
  )
  return planned.map(([line, subject], index) => {
    const courseId = major.majorId * 100 + index + 1
    const { type: courseType, className, hours, clock, place } = line
    // Majors take turns, so that not all of them are on the air at once.
    const day = line.day === undefined ? undefined : line.day + (courseType === 2 ? (major.majorId - 1) % 5 : 0)
    const salePrice = price(major.price * line.share)
    return {
      courseId, courseType, className, hours, day, clock, place, major, subject, salePrice,
      goodsId: 7_000_000_000 + courseId,
      courseName: line.name.replace('{major}', major.majorName).replace('{subject}', subject?.subjectName ?? ''),
      picture: line.picture ?? (subject ? subjectPictures[major.subjects.indexOf(subject) % subjectPictures.length]! : major.cover),
      primaryPrice: Math.ceil((salePrice * 1.4) / 10) * 10,
    }
  })
}

export const courses: Course[] = [...categories.flatMap((category) => category.majors), ...specialties].flatMap(coursesOf)
