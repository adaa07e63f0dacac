/** What an attempt is of. */
export const PAPER_TYPE = {
  chapter: 1,
  mock: 2,
  past: 3,
  prediction: 4,
  chapterPast: 6,
  daily: 8,
  timed: 9,
  contest: 10,
  barrier: 11,
  frequentErrors: 13,
  assessment: 14,
  sequential: 15,
  assembled: 100,
  errors: 101,
  favourites: 102,
  condensed: 103,
  random: 104,
} as const

export const PAPER_TYPE_NAMES: Record<number, string> = {
  1: '章节练习',
  2: '模拟考试',
  3: '历年真题',
  4: '考前押题',
  6: '章节真题',
  8: '每日一练',
  9: '定时考试',
  10: '模考大赛',
  11: '刷题闯关',
  13: '高频错题',
  14: '智能评测',
  15: '顺序练习',
  100: '智能组卷',
  101: '错题练习',
  102: '收藏试题',
  103: '精简试题',
  104: '随机组题',
}

const BENEFITS: Partial<Record<number, string>> = {
  [PAPER_TYPE.chapter]: 'B100',
  [PAPER_TYPE.daily]: 'B106',
  [PAPER_TYPE.timed]: 'B111',
  [PAPER_TYPE.frequentErrors]: 'B110',
  [PAPER_TYPE.assessment]: 'B109',
  [PAPER_TYPE.sequential]: 'B101',
  [PAPER_TYPE.condensed]: 'A102',
  [PAPER_TYPE.random]: 'A103',
}

/** What its questions take of a membership, if anything; in chapter practice only beyond the first ones. */
export const benefitFor = (paperType: number): string => BENEFITS[paperType] ?? ''

/** Of a knowledge point; all others are of a paper. */
export const isOfPoint = (paperType: number): boolean => paperType === PAPER_TYPE.chapter || paperType === PAPER_TYPE.chapterPast
