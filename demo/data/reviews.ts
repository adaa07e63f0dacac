/*
 * Supplies texts and buyers' names for product reviews. Three lists are gathered in a record keyed
 * by the product's kind, so a new kind does not compile until it has a list of its own.
 * Memberships have an empty one, which a reader of the record must be ready for.
 */
import type { Product } from '../shop/products'

export interface ReviewText {
  score: number
  comment: string
  /**
   * How many there are, not which; left out when there are none.
   */
  pictures?: number
  reply?: string
}

/**
 * The order matters wherever only a part is taken from the top: the first three scores, 5, 4 and
 * 5, average 4.67, while all 25 average 3.6.
 */
const aboutBooks: ReviewText[] = [
  { score: 5, comment: '内容很实用，通勤路上就能看完一节，重点都标出来了。', pictures: 2 },
  { score: 4, comment: '整体不错，发货也快，就是包装可以再厚实一点。', reply: '感谢支持，我们已经换用更厚的纸箱。' },
  { score: 5, comment: '同事推荐买的，用了两周，思路清楚多了。' },
  { score: 3, comment: '中规中矩，和想象的差不多。' },
  { score: 5, comment: '纸张摸着舒服，晚上看也不反光。', pictures: 1 },
  { score: 2, comment: '收到时有一角压折了，不影响使用，但心里不太舒服。', reply: '非常抱歉，请联系客服，我们为您更换。' },
  { score: 5, comment: '第二次买了，这次是给一起备考的朋友带的。' },
  { score: 4, comment: '性价比可以，活动时买更划算。' },
  { score: 3, comment: '适合有基础的人，零基础会有点吃力。' },
  { score: 5, comment: '下单第二天就到了，正好赶上周末学习。', pictures: 3 },
  { score: 1, comment: '等了一个星期才到，耽误了我的计划。', reply: '很抱歉让您久等了，当时仓库盘点，现已恢复当日发货。' },
  { score: 5, comment: '考完回来评价：派上了大用场，谢谢！' },
  { score: 4, comment: '字号合适，眼睛不累。' },
  { score: 3, comment: '还行，希望下次能多送一份计划表。' },
  { score: 2, comment: '有两处印刷不太清楚。' },
  { score: 5, comment: '大小刚好放进通勤包里，随时能拿出来。' },
  { score: 4, comment: '客服耐心，帮我挑了合适的规格。' },
  { score: 2, comment: '和图片颜色有一点差别。', pictures: 1 },
  { score: 3, comment: '用了几天，暂时没有发现特别突出的地方。' },
  { score: 5, comment: '推荐给在职备考的朋友，省时间。' },
  { score: 1, comment: '买错了规格，退换比较麻烦。' },
  { score: 4, comment: '比书店便宜，正品。' },
  { score: 3, comment: '一般般，够用。' },
  { score: 5, comment: '质量很好，细节用心。' },
  { score: 2, comment: '比预期的薄，感觉不太值这个价。', reply: '感谢反馈，精简篇幅是为了方便随身携带，我们会继续改进。' },
]

/**
 * Four entries against 25 for books, so a count that suits a book can go past the end here.
 */
const aboutStationery: ReviewText[] = [
  { score: 5, comment: '手感很好，用了一个月没出过问题。', pictures: 1 },
  { score: 4, comment: '颜色比图片浅一点，不过挺好看。' },
  { score: 5, comment: '考前一天到的，正好赶上，谢谢！', reply: '祝您考试顺利！' },
  { score: 3, comment: '和文具店里的差不多，胜在省事。' },
]

const aboutCourses: ReviewText[] = [
  { score: 5, comment: '老师讲得清楚，通勤路上听一节刚刚好。', pictures: 1 },
  { score: 5, comment: '重点突出，跟着做完习题心里有底了。', reply: '感谢认可，坚持就是胜利！' },
  { score: 4, comment: '内容扎实，希望答疑再多一些。' },
  { score: 3, comment: '零基础听着有点快，要回看两遍。' },
]

/** A product takes the first ones, or all. */
export const reviewTexts: Record<Product['kind'], ReviewText[]> = {
  book: aboutBooks,
  stationery: aboutStationery,
  course: aboutCourses,
  membership: [],
}

/**
 * Eight names are fewer than the book reviews, so pairing them by place has to wrap round.
 */
export const buyers = ['林**', '小满的夏天', '周**', '加油上岸', '匿名用户', '何**', '早起五分钟', '唐**']
