import { closedActivities, type Activity } from './activities'
import { categories } from './majors'
import { paperShelf } from './shelves'

/** What the shop sells beside the courses, in every school: books for the exams, and stationery. */

export interface Goods {
  id: number
  /** Its name, as the lines of a book's cover. */
  title: string[]
  info: string
  kind: 'book' | 'stationery'
  /** Of `shelves`, or one below these. */
  shelf: number
  /** A file of `covers`, or of `stationery`. */
  picture: string
  price: number
  otPrice: number
  /** Only a few products have one. */
  vipPrice?: number
  unit: string
  sales: number
  /** Sales added for display. */
  ficti: number
  /** Without attributes; else each SKU has its own. */
  stock: number
  /** A name and its values. */
  attributes: [name: string, ...values: string[]][]
  /** Combinations that are sold: a value of each attribute, what it costs more, and how many there are. */
  skus: [values: string, extra: number, stock: number][]
  activities: Activity[]
  /** Its address; it comes before the pictures. */
  film?: string
  reviews: number
  recommended?: true
  isNew?: true
  /** No longer sold. */
  withdrawn?: true
}

type Given = Pick<Goods, 'id' | 'shelf' | 'title' | 'info' | 'picture' | 'price' | 'otPrice' | 'sales'> & Partial<Goods>

const usual = { ficti: 0, attributes: [], skus: [], activities: [] }

const book = (given: Given): Goods => ({ ...usual, kind: 'book', unit: '本', stock: 260, reviews: 6, ...given })

const stationery = (given: Given): Goods => ({ ...usual, kind: 'stationery', unit: '件', stock: 480, reviews: 4, ...given })

/** Where a banner on the home page leads. */
export const BANNER_BOOK = 2001

export const goods: Goods[] = [
  book({
    id: BANNER_BOOK, shelf: 1051, title: ['一级建造师', '通关教材'], info: '按新大纲编写，章末附自测题',
    picture: 'construction', price: 59, otPrice: 88, sales: 3260,
    attributes: [['版本', '标准版', '大字版', '口袋版'], ['搭配', '单本', '配题集']],
    skus: [['标准版,单本', 0, 120], ['标准版,配题集', 30, 35], ['大字版,单本', 12, 8], ['大字版,配题集', 42, 0], ['口袋版,单本', -20, 66]],
    recommended: true, reviews: 25,
  }),
  book({
    id: 2002, shelf: 102, title: ['初级会计', '实务随身记'], info: '一页一考点，通勤路上翻完一章',
    picture: 'accounting', price: 26.8, otPrice: 39, sales: 2100, ficti: 50, recommended: true,
  }),
  book({
    id: 2003, shelf: 102, title: ['执业药师', '考点速查手册'], info: '题库会员专享价，表格对比易混药物',
    picture: 'pharmacy', price: 45, otPrice: 68, vipPrice: 36.5, sales: 1480,
    recommended: true, reviews: 20,
  }),
  book({
    id: 2004, shelf: 1052, title: ['教师资格证', '综合素质精讲'], info: '先看三分钟讲解，再翻书',
    picture: 'teaching', price: 42, otPrice: 60, sales: 1730, film: '/static/previews/exercises.mp4',
    recommended: true,
  }),
  book({
    id: 2005, shelf: 1031, title: ['注册安全工程师', '案例题集'], info: '一百二十道案例，逐问给出评分点',
    picture: 'safety', price: 52, otPrice: 79, sales: 1290, recommended: true,
    activities: [{ type: '1', id: 301 }, { type: '2', id: 401 }, { type: '3', id: 501 }],
  }),
  book({
    id: 2006, shelf: 102, title: ['人力资源管理师', '图解笔记'], info: '新书上架，用图表串起六大模块',
    picture: 'hr', price: 38, otPrice: 55, sales: 0, recommended: true, isNew: true, reviews: 0,
  }),
  book({
    id: 2007, shelf: 102, title: ['初级会计', '旧大纲随身记'], info: '按往年大纲编写',
    picture: 'accounting', price: 12, otPrice: 39, sales: 5300, stock: 0, withdrawn: true,
  }),
  stationery({
    id: 2101, shelf: 1041, title: ['错题活页本'], info: '左题右解，可按章节拆装',
    picture: 'notebook', price: 19.9, otPrice: 29, unit: '本', sales: 2590, ficti: 300, recommended: true,
    attributes: [['颜色', '海蓝', '草绿', '暖橙']], skus: [['海蓝', 0, 200], ['草绿', 0, 150], ['暖橙', 0, 3]],
  }),
  stationery({
    id: 2102, shelf: 1042, title: ['答题卡专用铅笔套装'], info: '含橡皮与卷笔刀，考场直接带',
    picture: 'pencil', price: 9.9, otPrice: 15, unit: '套', sales: 4120, recommended: true,
  }),
  stationery({
    id: 2103, shelf: 1042, title: ['四色荧光笔'], info: '淡色不透纸，重点分级标',
    picture: 'marker', price: 12.5, otPrice: 18, unit: '盒', sales: 1960, recommended: true,
    activities: [{ type: '3', id: 502, people: 12 }],
  }),
  stationery({
    id: 2104, shelf: 1043, title: ['静音学习计时器'], info: '二十五分钟一格，到点只闪灯',
    picture: 'timer', price: 35, otPrice: 49, unit: '个', sales: 870, activities: [{ type: '2', id: 402, forFollowers: true }],
  }),
]

const majors = categories.flatMap((category) => category.majors.map((major) => ({ ...major, shelf: paperShelf(category) })))

/** Every exam has its book of former papers. The last one is sold out. */
const papers = majors.map((major, index) =>
  book({
    id: 20_000 + major.majorId, shelf: major.shelf, title: [major.majorName, '历年真题详解'], info: '近五年真题，每题标明考点出处', picture: major.cover,
    price: 32 + (index % 5) * 3, otPrice: 58, sales: 640 - index * 23, reviews: index % 6, activities: closedActivities(index),
    ...(index % 4 === 1 && { isNew: true }), ...(index === majors.length - 1 && { stock: 0 }),
  }),
)

goods.push(...papers)

/** What many learners search for. */
export const hotWords = ['真题', '会计', '建造师', '随身记', '荧光笔', '活页本', '教师资格证']
