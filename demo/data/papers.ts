import { PAPER_TYPE } from '../../src/services/question/paper-types'
import { contests, type Period } from './contests'
import { teamContests } from './team-contests'

/** The papers of every subject. {year} and {subject} are filled in; a paper's id is its subject's id and two more digits. */

export interface PaperPlan {
  type: number
  name: string
  /** Years before the next exam. */
  ago?: number
  /** Who may use it: everybody, who has a membership, who owns the subject's course, or nobody yet. */
  opens?: 'membership' | 'course' | 'never'
  /** How many questions, or a few quick ones; otherwise a mix of all types. */
  size?: number | 'all' | 'few'
  /** The same for each type. */
  shares?: Record<number, number>
  /** Those that most learners get wrong. */
  hardest?: true
  /** Otherwise a minute and a half for each question. */
  minutes?: number
  /** Only where calculations fill it. */
  large?: true
  /** Of a single subject, or of all but one. */
  only?: number
  except?: number
  /** Subjects for which it has so many questions. */
  sizes?: Record<number, number>
  /** When it may be sat. */
  period?: Period
}

const { mock: MOCK, past: PAST, prediction: PREDICTION, daily, timed, contest, barrier, frequentErrors, assessment, sequential, condensed } = PAPER_TYPE

/** How many of each type a paper has. */
export const mix: Record<number, number> = { 1: 10, 2: 5, 3: 4, 4: 2, 5: 1, 6: 1, 7: 2, 8: 2 }

/** Ids follow the order, so new papers go to the end. */
export const paperPlans: PaperPlan[] = [
  { type: MOCK, name: '{year}年《{subject}》模拟卷（一）' },
  { type: MOCK, name: '{year}年《{subject}》模拟卷（二）', opens: 'membership' },
  { type: MOCK, name: '{year}年《{subject}》名师密训卷', opens: 'course' },
  { type: MOCK, name: '{year}年《{subject}》线下集训卷', opens: 'never' },
  { type: MOCK, name: '《{subject}》一分钟热身', size: 5, minutes: 1 },
  { type: MOCK, name: '{year}年《{subject}》新大纲补充卷（命题中）', size: 0 },
  { type: MOCK, name: '《{subject}》计算题强化301题', size: 301, large: true },
  { type: MOCK, name: '《{subject}》计算题通关2 000题', size: 2000, large: true },
  { type: MOCK, name: '{year}年《{subject}》模拟卷', ago: 1 },
  { type: MOCK, name: '{year}年《{subject}》考前模拟卷', ago: 1, opens: 'membership' },
  { type: MOCK, name: '{year}年《{subject}》模拟卷', ago: 2 },
  { type: PREDICTION, name: '{year}年《{subject}》考前押题卷（一）' },
  { type: PREDICTION, name: '{year}年《{subject}》考前押题卷（二）', opens: 'membership' },
  { type: PREDICTION, name: '{year}年《{subject}》终极押题卷', opens: 'course' },
  { type: PREDICTION, name: '{year}年《{subject}》押题卷回顾', ago: 1 },
  { type: PAST, name: '{year}年《{subject}》真题', ago: 1 },
  { type: PAST, name: '{year}年《{subject}》真题', ago: 2, opens: 'membership' },
  { type: PAST, name: '{year}年《{subject}》真题', ago: 3, opens: 'course' },
  { type: PAST, name: '{year}年《{subject}》真题', ago: 4 },
  { type: sequential, name: '《{subject}》顺序练习', size: 'all', sizes: { 11011: 300, 14011: 301 }, except: 11012 },
  { type: condensed, name: '《{subject}》精简试题', size: 30, except: 14012 },
  { type: frequentErrors, name: '《{subject}》高频错题', hardest: true, size: 20, sizes: { 14011: 301 }, except: 11012 },
  { type: assessment, name: '《{subject}》学习水平评测', size: 15 },
  { type: timed, name: '《{subject}》阶段测验', minutes: 40, period: [[-1, '09:00'], [3, '21:00']] },
  { type: timed, name: '《{subject}》全真模考', minutes: 60, period: [[2, '09:00'], [2, '18:00']] },
  { type: timed, name: '《{subject}》入学摸底测验', minutes: 30, period: [[-9, '09:00'], [-7, '21:00']] },
  { type: timed, name: '《{subject}》基础知识测验', minutes: 30, period: [[-2, '09:00'], [5, '21:00']] },
  // One for each day of the week.
  ...Array.from({ length: 7 }, (): PaperPlan => ({ type: daily, name: '《{subject}》每日一练', size: 'few' })),
  { type: PAST, name: '{year}年《{subject}》真题（内部整理版）', ago: 2, opens: 'never' },
  // An exam that is sat on several days of each year.
  ...[1, 2, 3, 4, 5].flatMap((ago) =>
    ['二', '三'].map((batch): PaperPlan => ({ type: PAST, name: `{year}年《{subject}》真题（第${batch}批次）`, ago, only: 14011 })),
  ),
  // One for each barrier, with a question more than the one before.
  ...contests.flatMap(({ period, barriers }) =>
    Array.from({ length: barriers }, (_, place): PaperPlan => {
      const shares = { 1: 3 + place, 2: 1, 3: 1 }
      return { type: barrier, name: `《{subject}》闯关第${place + 1}关`, shares, minutes: 10, period }
    }),
  ),
  ...teamContests.map(({ id }): PaperPlan => ({ type: contest, name: `{year}年《{subject}》第${id}期模考大赛` })),
]
