import { addedLines } from './course-lines'
import { categories, type Major, type Subject } from './majors'
import { publicYears } from './public-courses'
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
  cover: string
  hours: number
  salePrice: number
  primaryPrice: number
  /** A live lesson or lecture: days from today and time of day; day 0 is the lesson that is on the air now. */
  day?: number
  clock?: string
  place?: string
  /** No places left. */
  full?: true
}

export interface Line {
  type: CourseType
  /** {major}, {subject} and {year} are filled in. */
  name: string
  className: string
  hours: number
  /** Part of the package price; 0 is free. */
  share: number
  /** One course for each subject, or about the subject at this position. */
  subject?: 'each' | number
  day?: number
  clock?: string
  place?: string
  full?: true
}

const lives: Line[] = [
  { type: 2, name: '《{subject}》高频考点直播串讲', className: '直播课', hours: 2, share: 0.03, subject: 0, day: 0, clock: '19:30' },
  { type: 2, name: '{major}考情分析与备考规划', className: '公开课', hours: 2, share: 0, day: 1, clock: '19:30' },
  { type: 2, name: '《{subject}》真题精讲直播', className: '直播课', hours: 2, share: 0.03, subject: 1, day: 2, clock: '20:00' },
  { type: 2, name: '{major}晚间答疑：本周错题一起过', className: '答疑课', hours: 1, share: 0, day: 4, clock: '19:30' },
  { type: 2, name: '《{subject}》易错题直播特训', className: '直播课', hours: 2, share: 0.03, subject: 0, day: 7, clock: '14:00' },
]

const firstLines: Partial<Record<Major['kind'], Line[]>> = {
  exam: [
    { type: 5, name: '{year}年{major}全科通关套餐', className: '通关班', hours: 260, share: 1 },
    { type: 5, name: '{year}年{major}护航套餐（含督学与答疑）', className: '护航班', hours: 320, share: 1.5 },
    { type: 1, name: '{year}年{major}《{subject}》精讲班', className: '精讲班', hours: 48, share: 0.3, subject: 'each' },
    { type: 1, name: '{major}零基础入门课', className: '公开课', hours: 6, share: 0 },
    ...lives,
    { type: 6, name: '{major}考前集训面授课', className: '面授课', hours: 12, share: 0.4, day: 16, clock: '09:00', place: '长沙市岳麓区学习中心三楼301教室' },
    { type: 6, name: '公开讲座：上班族怎样备考{major}', className: '公开讲座', hours: 2, share: 0, day: 9, clock: '14:30', place: '长沙市岳麓区学习中心一楼报告厅' },
  ],
  job: [
    { type: 5, name: '{major}取证全程班', className: '取证班', hours: 80, share: 1 },
    { type: 1, name: '{major}《{subject}》考点速学', className: '速学班', hours: 20, share: 0.4, subject: 'each' },
    { type: 1, name: '{major}岗位认知第一课', className: '公开课', hours: 3, share: 0 },
    ...lives.slice(0, 4),
    { type: 6, name: '{major}实操演练面授课', className: '面授课', hours: 8, share: 0.6, day: 12, clock: '09:00', place: '武汉市江岸区实训基地二号楼' },
  ],
  'self-study': [
    { type: 5, name: '{major}学历无忧套餐', className: '全科班', hours: 220, share: 1 },
    { type: 1, name: '自考《{subject}》精讲串讲班', className: '精讲班', hours: 30, share: 0.2, subject: 'each' },
    { type: 1, name: '自考第一步：报考与计划', className: '公开课', hours: 2, share: 0 },
    ...lives.slice(1, 4),
    { type: 6, name: '{major}考前面授串讲', className: '面授课', hours: 6, share: 0.2, day: 20, clock: '09:00', place: '长沙市天心区助学中心205教室' },
  ],
}

const covers: Partial<Record<CourseType, string>> = { 2: 'live', 6: 'lecture' }

/** Prices end in 9, list prices in 0. */
const price = (yuan: number): number => (yuan ? Math.round(yuan / 10) * 10 - 1 : 0)

/** Majors take turns, so that not all of them are on the air at once; so do the subjects of one, day by day. */
function dayOf({ type, day, subject: about }: Line, major: Major, subject?: Subject): number | undefined {
  if (day === undefined || type !== 2) return day
  const turn = day < 0 ? 0 : (major.majorId - 1) % 5
  return day + turn + (about === 'each' ? major.subjects.indexOf(subject!) : 0)
}

function coursesOf(major: Major): Course[] {
  const lines = [...(firstLines[major.kind] ?? []), ...addedLines[major.kind]]
  const planned = lines.flatMap((line): [Line, Subject | undefined][] =>
    line.subject === 'each'
      ? major.subjects.map((subject) => [line, subject])
      : [[line, line.subject === undefined ? undefined : major.subjects[line.subject]]],
  )
  return planned.map(([line, subject], index) => {
    const courseId = major.majorId * 100 + index + 1
    const { type: courseType, className, hours, clock, place, full } = line
    const salePrice = price(major.price * line.share)
    return {
      courseId, courseType, className, hours, clock, place, full, major, subject, salePrice,
      day: dayOf(line, major, subject),
      goodsId: 7_000_000_000 + courseId,
      courseName: line.name.replace('{major}', major.majorName).replace('{subject}', subject?.subjectName ?? ''),
      cover: `/static/images/covers/${covers[courseType] ?? major.cover}.svg`,
      primaryPrice: salePrice ? Math.ceil((salePrice * 1.4) / 10) * 10 : hours * 30,
    }
  })
}

export const courses: Course[] = [...categories.flatMap((category) => category.majors), ...specialties, ...publicYears].flatMap(coursesOf)
