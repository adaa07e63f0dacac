import type { filmUrls } from './films'

/** What the courses consist of. {subject} is filled in; a course about a whole exam has its name there. */

/** The school's films tell how to study, whatever the subject is. */
export type Film = keyof typeof filmUrls

/** The lessons that everybody may watch are named after their film. */
export const filmTitles: Partial<Record<Film, string>> = {
  listen: '怎样听一节课',
  notes: '怎样做课堂笔记',
  exercises: '怎样刷题更有效',
  review: '怎样安排复习',
}

export interface LessonPlan {
  name: string
  trial?: true
  film?: Film
  /** Those in which its video can be fetched, when it isn't all of the film's. */
  definitions?: string[]
  /** An article of the school's news, by its place among those about the exam. */
  article?: number
  live?: LivePlan
  /** Its video lies in the video cloud only. */
  cloud?: true
}

export interface LivePlan {
  /** Who carries the live room: 3 the video cloud, 6 the school's mini program, any other a web page. */
  provider: number
  /** Days from today, time of day and hours; or at the course's own time; or at each full minute, for half of it. */
  when: [day: number, clock: string, hours: number] | 'course' | 'minute'
  replay?: boolean
}

export interface SectionPlan {
  name: string
  lessons: LessonPlan[]
}

const plain = (...names: string[]): LessonPlan[] => names.map((name) => ({ name }))

/** After the two trials. */
export const sections: SectionPlan[] = [
  {
    name: '基础精讲',
    lessons: [
      ...plain('《{subject}》的框架与常用概念'),
      { name: '重点内容逐条讲（上）', film: 'methods' },
      ...plain('重点内容逐条讲（下）', '容易混淆的考点对比', '典型例题带练'),
    ],
  },
  { name: '强化提升', lessons: plain('计算题与案例题专题', '近三年真题精析', '一题多问：换个角度再考你') },
  { name: '考前冲刺', lessons: plain('高频考点速记', '模拟卷讲评', '答题时间怎样分配') },
]

/** At the end of a course of the year before. */
export const afterExam: SectionPlan = { name: '考后点评', lessons: plain('这次考到了哪些考点', '失分最多的三道题') }

/** What some kinds of class have beside that, by the class's name. */
export const extras: Record<string, SectionPlan[]> = {
  精讲班: [{ name: '延伸阅读', lessons: [{ name: '备考时间表：从今天到考前怎么安排', trial: true, article: 0 }] }],
  真题班: [
    {
      name: '新增内容',
      lessons: [
        { name: '最新真题抢先看（视频制作中）', trial: true, definitions: [] },
        { name: '高分答题卡逐张看（仅超清）', film: 'notes', definitions: ['HD'] },
        { name: '一套真题的完整讲评（云端课堂）', film: 'methods', cloud: true },
      ],
    },
  ],
  任务课: [{ name: '云端任务', lessons: [{ name: '边听边答：听课的方法', film: 'listen', cloud: true }] }],
  复盘营: [
    {
      name: '新增内容',
      lessons: [
        { name: '本周错题讲评（转码中）', definitions: [] },
        { name: '路上听：怎样听一节课（音频）', film: 'talk' },
      ],
    },
  ],
  // As many lessons as some courses have.
  自学班: Array.from({ length: 12 }, (_, part) => ({
    name: `考点速查（${part + 1}）`,
    lessons: plain(...Array.from({ length: 25 }, (_, index) => `考点${part * 25 + index + 1}：两分钟回顾`)),
  })),
  督学班: [{ name: '每周督学', lessons: plain('制定你的周计划', '每周测验讲评') }],
  自习室: [
    {
      name: '全天开放',
      lessons: [
        { name: '老师在线答疑', trial: true, live: { provider: 3, when: 'course' } },
        { name: '一起安静学习', trial: true, live: { provider: 6, when: 'course' } },
      ],
    },
  ],
  直播体验: [
    {
      name: '直播间',
      lessons: [
        { name: '一分钟一题：整分开播', trial: true, live: { provider: 1, when: 'minute' } },
        { name: '本周答疑', trial: true, live: { provider: 3, when: [1, '19:30', 2] } },
        { name: '名师面对面', trial: true, live: { provider: 6, when: [3, '20:00', 1] } },
        { name: '上周答疑', trial: true, live: { provider: 3, when: [-6, '19:30', 2], replay: true } },
        { name: '开营仪式', trial: true, live: { provider: 1, when: [-9, '20:00', 1] } },
      ],
    },
  ],
}

/** Classes whose lessons lie in the video cloud: all of them, or every second one. */
export const inCloud: Record<string, 'all' | 'half'> = { 复盘营: 'all', 训练营: 'half' }

export const promises = [
  { title: '课后答疑', memo: '学习中遇到的问题，老师在一个工作日内回复。' },
  { title: '讲义下载', memo: '报名后可下载全部讲义，随时打印。' },
  { title: '反复回看', memo: '有效期内不限次数，错过直播也能看回放。' },
]

/** The handouts of every course, by their ending. */
export const handouts: [name: string, file: string][] = [
  ['《{subject}》讲义：框架与重点', 'outline.pdf'],
  ['《{subject}》随堂练习', 'exercises.docx'],
  ['《{subject}》考前速记卡片', 'cards.pptx'],
]

/** What a package of materials holds. */
export const materialFiles: typeof handouts = [['正文', 'outline.pdf'], ['答案与解析', 'exercises.docx'], ['速查卡片', 'cards.pptx']]

export const kilobytes: Record<string, number> = { 'outline.pdf': 109, 'exercises.docx': 1, 'cards.pptx': 5 }

/** Courses with a handout of their own, which all of them call the same. */
export const OWN_HANDOUT = '讲义.pdf'
export const withOwnHandout = [110103, 110104]

/** Courses that are no longer taught, though the list of trials still has them. */
export const endedTrials = [150114]
