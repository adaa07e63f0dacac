/*
 * Describes the buttons of the exam tab: how each looks, where it leads and what it hands over.
 * The exam home module turns the school's menu into codes, which are the keys of `tiles`; code 1,
 * the chapter practice, is taken out there and has no entry here. On a tap the module's `open`
 * calls `query` with the current subject and passes the result on with `to`.
 */
import type { PageAddress, QueryInput } from '@/runtime'
import type { PracticeSubject } from '@/services/question/subjects'
import type { Glyph } from '@/styles/glyphs'

/**
 * Only what the queries read, so they can be called with anything that has these two fields.
 */
type Subject = Pick<PracticeSubject, 'value' | 'label'>

/** Where a button of the tab leads, in the subject that shows. */
export interface Destination {
  to: PageAddress
  /**
   * A function, because the subject can change after this table is built; it is called at the tap.
   * Without it the page opens with no query.
   */
  query?: (subject: Subject) => QueryInput
  /** Opens with any membership of the question bank. Whoever has none is led to one with this. */
  benefit?: string
}

export interface Tile extends Destination {
  name: string
  about: string
  glyph: Glyph
  tone: 'main' | 'success' | 'warning' | 'danger'
}

/**
 * Used as a `query` by itself, and by `papers` for its share of one.
 */
export const named = ({ value, label }: Subject): QueryInput => ({ curSubjectId: value, curSubjectName: label })
/**
 * Takes the type first and gives back a `query`: `papers(3)` called with subject 7 named "A" gives
 * type 3, curSubjectId 7 and curSubjectName "A". Two tiles lead to the same page and differ only
 * by this type, 2 or 4.
 */
const papers =
  (type: number) =>
  (subject: Subject): QueryInput => ({ type, ...named(subject) })

/** Offered in each subject. */
export const daily = { name: '每日一练', glyph: 'qiandao2', tone: 'danger', to: '/packages/exam/everyDay/everyDay', query: named } as const satisfies Omit<
  Tile,
  'about'
>

/** By the codes of the school's menu. */
export const tiles: Record<string, Tile> = {
  2: { name: '顺序练习', about: '按顺序刷全部题目', glyph: 'pailie', tone: 'main', to: '/packages/exam/order/order' },
  3: { name: '智能组卷', about: '智能科学组卷', glyph: 'tupianpailie', tone: 'success', to: '/packages/exam/makeUp/makeUp', query: named, benefit: 'B105' },
  4: { name: '历年真题', about: '每年考试真实试卷', glyph: 'dingdan', tone: 'warning', to: '/packages/exam/history/history', query: papers(3) },
  5: { name: '模拟考试', about: '全真实战演练', glyph: 'bianji', tone: 'main', to: '/packages/exam/mockExams/mockExams', query: papers(2) },
  6: { name: '考前押题', about: '重点考点分析', glyph: 'miaosha1', tone: 'danger', to: '/packages/exam/mockExams/mockExams', query: papers(4) },
  7: { name: '模考大赛', about: '万人模考全真体验', glyph: 'tuandui', tone: 'success', to: '/packages/exam/match/match' },
  8: { name: '刷题闯关', about: '趣味闯关，赢奖品', glyph: 'paihang', tone: 'warning', to: '/packages/exam/competition/competition' },
  9: { name: '定时考试', about: '专属考试任务', glyph: 'shijian', tone: 'main', to: '/packages/exam/timingExamList/timingExamList' },
  10: {
    name: '智能评测',
    about: '知识水平评测',
    glyph: 'tishengfenzhi',
    tone: 'success',
    to: '/packages/exam/evaluating/evaluating',
    // Hands over the id alone, unlike `named`.
    query: ({ value }) => ({ curSubjectId: value }),
  },
  11: { name: '高频错题', about: '消除难点知识点', glyph: 'guanbi1', tone: 'danger', to: '/packages/exam/hfError/start/start' },
}
