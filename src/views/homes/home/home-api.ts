import type { Course, Teacher } from '@/services/courses'
import { endpoint, type Flags } from '@/services/request'
import type { Id } from '@/utils/ids'

/** The school's home page: `pageUrl` picks the layout, `themeColor` the colours of the whole app. */
export interface HomeTemplate {
  pageUrl?: string
  themeColor?: string
}

export interface Banner {
  /** Its picture. */
  blannerUrl: string
  /** A web address, or a page of the app. */
  toPath?: string
}

export interface NewsItem {
  newsId: Id
  title: string
  createTime: string
  readNum: number
  /** The text, as HTML. */
  remark: string
  picUrl?: string
  memo?: string
}

/** The exam timetable of a major. */
export interface TimeAxis {
  year: string | number
  majorName?: string
  /** The exam day. */
  overTime: string
}

/** What the learner last practised: the subject that a practice page begins with. */
export interface PracticeSubject {
  subjectId?: Id
  subjectName?: string
}

export interface Contract {
  recordId: Id
  contractId: Id
  templateId: Id
}

// The page loads beneath its cover, which its template lifts, and then block by block.
const open: Flags = { noCheckAuth: true, noLoading: true }
const own: Flags = { noLoading: true }

export const homeApi = {
  getHomeTemplate: endpoint<HomeTemplate | null>('GET', '/api-pro/school/org/getHomeTemplate', open),
  getHomeTemplateById: endpoint<HomeTemplate | null>('GET', '/api-pro/school/org/getPageInfo', own),
  getBannerList: endpoint<Banner[]>('GET', '/api-pro/school/org/getBanner', open),
  getCourses: endpoint<Course[]>('GET', '/api-pro/school/course/tops', open),
  getZkCourses: endpoint<Course[]>('GET', '/api-pro/school/course/zk/tops', own),
  selectLatelyLivelist: endpoint<Course[]>('GET', '/api-pro/school/course/selectLatelyLiveList', { noCheckAuth: true }),
  getHotNews: endpoint<NewsItem[]>('GET', '/api-pro/school/org/news/hot/list', open),
  getTopTeacher: endpoint<Teacher[]>('GET', '/api-pro/school/teacher/top/list', open),
  getTimeAxis: endpoint<TimeAxis[]>('GET', '/api-pro/school/org/getTimeAxis', open),
  knowledgeRecord: (majorId: Id) => endpoint<PracticeSubject | null>('GET', `/api-pro/exam/know/KnowledgeRecord/${majorId}`, own)(),
  getEveryDayData: endpoint<PracticeSubject | null>('POST', '/api-pro/exam/everyday/getData', own),
  getSignContract: endpoint<Contract[]>('GET', '/api-pro/school/member/getSignContract', own),
}
