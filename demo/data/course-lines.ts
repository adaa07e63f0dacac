import type { ActivityType } from './activities'
import type { Major } from './majors'

/** 7: a package of files. */
export type CourseType = 1 | 2 | 4 | 5 | 6 | 7

export interface Line {
  type: CourseType
  /** {major}, {subject} and {year} are filled in, and {province}, by which self-study specialties of one name differ. */
  name: string
  className: string
  hours: number
  /** Part of the package price; 0 is free. */
  share: number
  /** One course for each subject, or about the subject at this position. */
  subject?: 'each' | number
  /** On the cover; else that of live lessons or lectures, one for each subject, or the exam's own. */
  picture?: string
  day?: number
  clock?: string
  place?: string
  /** No places left. */
  full?: true
  /** Taught anew each year, and last year's is still there. */
  yearly?: true
  /** This year's is still being recorded. */
  renewed?: true
  /** Another class of the course before it: one product sells both. */
  sibling?: true
  /** What runs on its product: "1" is a seckill, "2" a bargain, "3" a group purchase. */
  activities?: ActivityType[]
  /** Learners have to watch its lessons in order, and answer what they ask. */
  task?: true
  /** Costs something else in other provinces. */
  regional?: true
  /** Can't be studied before its buyer has signed a contract. */
  contracted?: true
  /** Can't be studied before its buyer has signed an agreement, which lets them study it anew so many times without paying. */
  restudies?: number
}

const lives: Line[] = [
  { type: 2, name: '《{subject}》高频考点直播串讲', className: '直播课', hours: 2, share: 0.03, subject: 0, day: 0, clock: '19:30' },
  { type: 2, name: '{major}考情分析与备考规划', className: '公开课', hours: 2, share: 0, day: 1, clock: '19:30' },
  { type: 2, name: '《{subject}》真题精讲直播', className: '直播课', hours: 2, share: 0.03, subject: 1, day: 2, clock: '20:00' },
  { type: 2, name: '{major}晚间答疑：本周错题一起过', className: '答疑课', hours: 1, share: 0, day: 4, clock: '19:30' },
  { type: 2, name: '《{subject}》易错题直播特训', className: '直播课', hours: 2, share: 0.03, subject: 0, day: 7, clock: '14:00' },
]

const HALL = '学习中心一楼报告厅'

/** The one of day 0 always runs; one without a day has no date yet. */
const lectures: Line[] = [
  { type: 6, name: '《{subject}》答疑讲座：带上你的错题本', className: '公开讲座', hours: 2, share: 0, subject: 0, day: 0, place: HALL },
  { type: 6, name: '《{subject}》重点突破一日课', className: '面授课', hours: 6, share: 0.1, subject: 0, day: 23, clock: '09:00', place: '学习中心二楼203教室' },
  { type: 6, name: '《{subject}》真题现场讲评', className: '面授课', hours: 3, share: 0.05, subject: 1, day: 12, clock: '14:00', place: '学习中心二楼205教室' },
  { type: 6, name: '{major}备考经验交流会', className: '公开讲座', hours: 2, share: 0, place: HALL },
  { type: 6, name: '{major}考情说明会', className: '公开讲座', hours: 2, share: 0, day: -3, clock: '14:30', place: HALL },
]

const openLecture: Line = { type: 6, name: '公开讲座：上班族怎样备考{major}', className: '公开讲座', hours: 2, share: 0, day: 9, clock: '14:30', place: HALL }

/** The class is the type under which they are listed. */
const materials: Line[] = [
  { type: 7, name: '{major}备考指南', className: '备考资料', hours: 1, share: 0 },
  { type: 7, name: '{major}考前必背三十页（限100份）', className: '备考资料', hours: 1, share: 0, full: true },
  { type: 7, name: '《{subject}》思维导图', className: '备考资料', hours: 2, share: 0.01, subject: 0 },
  { type: 7, name: '《{subject}》近五年真题', className: '历年真题', hours: 5, share: 0.02, subject: 'each' },
  { type: 7, name: '{major}考前押题卷', className: '考前冲刺', hours: 3, share: 0.03 },
]

/** What each kind of exam is taught with. Ids follow the order, so new lines go to the end. */
export const lines: Record<Major['kind'], Line[]> = {
  exam: [
    { type: 5, name: '{year}年{major}全科通关套餐', className: '通关班', hours: 260, share: 1 },
    { type: 5, picture: 'support', name: '{year}年{major}护航套餐（含督学与答疑）', className: '护航班', hours: 320, share: 1.5, contracted: true },
    { type: 1, name: '{year}年{major}《{subject}》精讲班', className: '精讲班', hours: 48, share: 0.3, subject: 'each' },
    { type: 1, picture: 'first', name: '{major}零基础入门课', className: '公开课', hours: 6, share: 0 },
    ...lives,
    { type: 6, name: '{major}考前集训面授课', className: '面授课', hours: 12, share: 0.4, day: 16, clock: '09:00', place: '长沙市岳麓区学习中心三楼301教室' },
    openLecture,
    { type: 5, picture: 'first', name: '{year}年{major}零基础直达套餐', className: '零基础班', hours: 300, share: 1.2, contracted: true },
    { type: 5, picture: 'live', name: '{major}周末直播套餐', className: '周末班', hours: 180, share: 0.9 },
    { type: 5, picture: 'search', name: '{major}重学计划：只补薄弱章节', className: '重学班', hours: 120, share: 0.6 },
    { type: 5, picture: 'map', name: '{year}年{major}考前冲刺套餐', className: '冲刺班', hours: 60, share: 0.35 },
    { type: 5, name: '{major}《{subject}》单科畅学套餐', className: '单科班', hours: 80, share: 0.4, subject: 'each', restudies: 2 },
    { type: 5, name: '{major}《{subject}》单科冲刺套餐', className: '冲刺班', hours: 24, share: 0.2, subject: 'each', restudies: 0 },
    { type: 1, name: '{major}《{subject}》历年真题解析班', className: '真题班', hours: 20, share: 0.15, subject: 'each', restudies: 1 },
    { type: 1, name: '{year}年{major}《{subject}》考前串讲班', className: '串讲班', hours: 12, share: 0.1, subject: 'each', yearly: true },
    { type: 1, picture: 'map', name: '{year}年{major}考试大纲解读', className: '大纲课', hours: 2, share: 0 },
    { type: 1, picture: 'target', name: '{major}高频考点十五讲', className: '考点课', hours: 5, share: 0 },
    { type: 1, picture: 'support', name: '{major}小班体验营（限100人）', className: '体验营', hours: 4, share: 0, full: true },
    { type: 2, name: '{major}午间一题：十五分钟讲透', className: '公开课', hours: 1, share: 0, day: 1, clock: '12:30' },
    { type: 2, name: '{major}经验分享：在职备考一次通过', className: '公开课', hours: 1, share: 0, day: 5, clock: '20:00' },
    { type: 2, name: '{major}开班第一课', className: '公开课', hours: 2, share: 0, day: -1, clock: '14:00' },
    { type: 2, name: '{major}《{subject}》模考讲评', className: '直播课', hours: 2, share: 0.03, subject: 'each', day: 8, clock: '19:30' },
    { type: 2, name: '{major}《{subject}》每周重点回顾', className: '直播课', hours: 2, share: 0.03, subject: 'each', day: -5, clock: '19:30' },
    { type: 1, name: '{year}年{major}《{subject}》新教材精讲班', className: '新教材班', hours: 40, share: 0.25, subject: 1, yearly: true, renewed: true },
    { type: 1, picture: 'live', name: '{major}《{subject}》直播体验课', className: '直播体验', hours: 4, share: 0.01, subject: 0 },
    { type: 1, picture: 'notes', name: '{major}《{subject}》考点通关', className: '自学班', hours: 30, share: 0.15, subject: 0 },
    { type: 1, picture: 'support', name: '{major}《{subject}》考点通关·每周督学', className: '督学班', hours: 42, share: 0.25, subject: 0, sibling: true },
    { type: 1, picture: 'target', name: '{major}《{subject}》刷题训练营', className: '训练营', hours: 16, share: 0.12, subject: 1, activities: ['1', '2', '3'] },
    { type: 1, picture: 'search', name: '{major}《{subject}》错题复盘营', className: '复盘营', hours: 10, share: 0.08, subject: 1, activities: ['2'] },
    { type: 1, picture: 'map', name: '{major}《{subject}》每日学习任务', className: '任务课', hours: 8, share: 0.05, subject: 0, task: true },
    { type: 1, picture: 'lecture', name: '{major}《{subject}》在线自习室', className: '自习室', hours: 4, share: 0.01, subject: 0 },
    ...lectures,
    ...materials,
  ],
  job: [
    { type: 5, name: '{major}取证全程班', className: '取证班', hours: 80, share: 1 },
    { type: 1, name: '{major}《{subject}》考点速学', className: '速学班', hours: 20, share: 0.4, subject: 'each' },
    { type: 1, picture: 'first', name: '{major}岗位认知第一课', className: '公开课', hours: 3, share: 0 },
    ...lives.slice(0, 4),
    { type: 6, name: '{major}实操演练面授课', className: '面授课', hours: 8, share: 0.6, day: 12, clock: '09:00', place: '武汉市江岸区实训基地二号楼' },
    { type: 5, picture: 'target', name: '{major}七天速成套餐', className: '速成班', hours: 30, share: 0.7 },
    { type: 5, name: '{major}《{subject}》单科补考套餐', className: '补考班', hours: 16, share: 0.3, subject: 'each' },
    { type: 1, name: '{major}《{subject}》题库精讲', className: '题库班', hours: 10, share: 0.2, subject: 'each' },
    { type: 1, picture: 'map', name: '{major}报名与取证流程', className: '公开课', hours: 1, share: 0 },
    { type: 1, picture: 'support', name: '{major}小班体验营（限100人）', className: '体验营', hours: 2, share: 0, full: true },
    { type: 2, name: '{major}《{subject}》每周重点回顾', className: '直播课', hours: 1, share: 0.03, subject: 'each', day: -5, clock: '19:30' },
    openLecture,
    ...lectures,
    ...materials,
  ],
  'self-study': [
    { type: 5, name: '{province}{major}学历无忧套餐', className: '全科班', hours: 220, share: 1 },
    { type: 1, name: '自考《{subject}》精讲串讲班', className: '精讲班', hours: 30, share: 0.2, subject: 'each', regional: true },
    { type: 1, picture: 'first', name: '自考第一步：报考与计划', className: '公开课', hours: 2, share: 0 },
    ...lives.slice(1, 4),
    { type: 6, name: '{major}考前面授串讲', className: '面授课', hours: 6, share: 0.2, day: 20, clock: '09:00', place: '长沙市天心区助学中心205教室' },
    { type: 5, name: '{province}{major}《{subject}》单科过关套餐', className: '单科班', hours: 40, share: 0.25, subject: 'each' },
    { type: 1, picture: 'notes', name: '{major}毕业论文写作入门', className: '公开课', hours: 3, share: 0 },
    { type: 1, picture: 'support', name: '{major}小班体验营（限100人）', className: '体验营', hours: 2, share: 0, full: true },
    { type: 2, name: '{major}《{subject}》每周重点回顾', className: '直播课', hours: 1, share: 0.03, subject: 'each', day: -5, clock: '19:30' },
    openLecture,
    ...lectures,
    ...materials,
  ],
  public: [
    { type: 5, picture: 'book', name: '{major}三十学时一次学完', className: '全学时', hours: 30, share: 1 },
    { type: 5, picture: 'notes', name: '{major}专业科目加公需科目套餐', className: '组合班', hours: 90, share: 1.8 },
    { type: 1, picture: 'first', name: '{major}：学习与学时登记指南', className: '公开课', hours: 1, share: 0 },
    { type: 1, picture: 'map', name: '{major}：人工智能与数字素养', className: '公需课', hours: 8, share: 0.3 },
    { type: 1, picture: 'law', name: '{major}：职业道德与诚信建设', className: '公需课', hours: 6, share: 0.25 },
    { type: 1, picture: 'search', name: '{major}：知识产权保护与运用', className: '公需课', hours: 6, share: 0.25 },
    { type: 1, picture: 'safety', name: '{major}：安全生产与应急管理', className: '公需课', hours: 6, share: 0.25 },
    { type: 1, picture: 'hr', name: '{major}：沟通与团队协作', className: '公需课', hours: 4, share: 0.2 },
    { type: 1, picture: 'nursing', name: '{major}：职场心理健康', className: '公需课', hours: 4, share: 0.2 },
  ],
  announced: [],
}
