import { categories as exams } from './majors'
import { BANNER_BOOK } from './products'

/** What the bookshop writes for its readers. */
export interface ShopArticle {
  title: string
  /** Of `articleCategories`. */
  category: number
  daysAgo: number
  visit: number
  paragraphs: string[]
  /** What it compares, with a head. */
  table?: string[][]
  /** The product that it is about, shown in its picture. */
  productId: number
  /** Nothing is sold with it. */
  isGeneral?: true
}

export const articleCategories = [
  { id: 1, name: '选书指南' },
  { id: 2, name: '用书技巧' },
  { id: 3, name: '书店活动' },
]

/** How far each exam's learners have come when they open the book of former papers. */
const habits = [
  '先不看答案，按考试时间完整做一遍，再回头标出拿不准的题。',
  '把五年的题按考点重新排一排，会发现每年都考的内容其实不多。',
  '做错的题当天重做一次，一周后再做一次，比多刷一套新题有用。',
]

const guides = exams.flatMap(({ majors }) => majors).map(({ majorId, majorName }, index): ShopArticle => ({
  title: `${majorName}的真题，应该从哪一年开始做`,
  category: 1, daysAgo: 3 + index * 2, visit: 2380 - index * 67, productId: 20_000 + majorId,
  paragraphs: [
    `常有读者问：${majorName}的真题是从最近一年往前做，还是从最早一年往后做？我们的建议是先做第三年，留下最近两年考前用。`,
    habits[index % habits.length]!,
  ],
  table: [['什么时候', '做哪一年', '怎么做'], ['学完一遍之后', '前三年', '按章节做，查漏'], ['考前一个月', '前两年', '按时间做整卷'], ['考前一周', '只看错题', '讲给自己听']],
}))

export const shopArticles: ShopArticle[] = [
  {
    title: '一级建造师教材的三种版本，该买哪一种',
    category: 2, daysAgo: 1, visit: 6120, productId: BANNER_BOOK,
    paragraphs: [
      '通关教材有标准版、大字版和口袋版，内容一字不差，差别只在开本。',
      '在书桌前学习的选标准版，留白多，方便写批注；晚上看书眼睛容易累的选大字版；每天坐地铁的选口袋版，单手就能翻。',
      '配题集的那一套多三十元，章末自测题另成一册，做题时不用来回翻页。',
    ],
    table: [['版本', '大小', '适合'], ['标准版', '16开', '书桌前'], ['大字版', '大16开', '晚上看书'], ['口袋版', '64开', '通勤路上']],
  },
  {
    title: '旧大纲的随身记还能不能用',
    category: 2, daysAgo: 6, visit: 3415, productId: 2007,
    paragraphs: [
      '初级会计换了新大纲，手里还有旧版随身记的读者不必急着扔。',
      '收入、存货和固定资产三章变化很小，可以继续用；增值税一章请以新版为准。旧版已经停售，买过的读者可以在客服处领取修订页。',
    ],
  },
  {
    title: '考前一个月，书桌上只留这几样',
    category: 2, daysAgo: 9, visit: 4870, productId: 2101, isGeneral: true,
    paragraphs: [
      '东西越多越容易分心。考前一个月，书桌上只需要一套真题、一本错题本和一支笔。',
      '错题本左边写题，右边写解法，考前只看左边，能说出右边就算过关。',
    ],
  },
  ...guides,
]

/** By the places of their articles. */
export const articleBanners = [{ article: 0, picture: 7 }, { article: 2, picture: 11 }]
