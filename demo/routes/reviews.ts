/*
 * Derives a product's reviews from fixed texts, giving each a buyer, a SKU and a date by its
 * position. The first is dated yesterday and each further one three days earlier, which keeps the
 * newest in front. Figures and list draw on the same texts, so their totals agree.
 */
import { addDays, dateTimeText, daysFromNow } from '../dates'
import { number } from '../fields'
import { findProduct, picturesOf, type Product } from '../products'
import { ok, page, Refusal, type Call, type Routes } from '../topic'
import { buyers, reviewTexts, type ReviewText } from '../data/reviews'

/**
 * These numbers are also what the list's type filter compares with.
 */
const GOOD = 1
const MEDIUM = 2
const POOR = 3

/**
 * Scores above 3 are good, exactly 3 is medium and anything lower is poor.
 */
const kindOf = ({ score }: Pick<ReviewText, 'score'>): number => (score > 3 ? GOOD : score === 3 ? MEDIUM : POOR)

function productAsked(call: Call): Product {
  const product = findProduct(call.data.id)
  if (!product) throw new Refusal(500, '商品不存在')
  return product
}

/**
 * Gives no more texts than the product's review count, and fewer if its kind has fewer.
 */
const textsOf = ({ kind, reviews }: Product): ReviewText[] => reviewTexts[kind].slice(0, reviews)

/** The service keeps them as one text, so that none at all come as one empty address. */
const photosOf = (product: Product, count = 0): string[] => (count ? picturesOf(product).slice(0, count) : [''])

/** The newest first. */
const reviewsOf = (product: Product) =>
  textsOf(product).map((text, index) => ({
    avatar: `/static/images/avatars/${(index % 6) + 1}.svg`,
    nickname: buyers[index % buyers.length],
    score: text.score,
    sku: product.skus[index % product.skus.length]?.suk ?? '',
    comment: text.comment,
    pics: photosOf(product, text.pictures),
    createTime: dateTimeText(addDays(daysFromNow(0, `${8 + (index % 14)}:26`), -1 - index * 3)),
    merchantReplyContent: text.reply ?? '',
  }))

/** What buyers think of a product. */
export const routes: Routes = {
  'GET /api-shop/front/store/getReplyProduct': (call) => ok({ productReply: reviewsOf(productAsked(call))[0] ?? null }),

  'GET /api-shop/front/store/getReplyConfig': (call) => {
    const texts = textsOf(productAsked(call))
    const count = (kind: number): number => texts.filter((text) => kindOf(text) === kind).length
    // The chance is a fraction, not a percentage: 7 good ones out of 9 give 0.78, and no reviews
    // give 0. The star figure is the sum of the scores, so 5, 4 and 3 make 12.
    return ok({
      sumCount: texts.length,
      goodCount: count(GOOD),
      inCount: count(MEDIUM),
      poorCount: count(POOR),
      replyChance: texts.length ? Number((count(GOOD) / texts.length).toFixed(2)) : 0,
      replyStar: texts.reduce((sum, { score }) => sum + score, 0),
    })
  },

  'GET /api-shop/front/store/getReplyList': (call) => {
    const type = number(call.data.type)
    // A type of 0 keeps all reviews. The filter runs before paging, so the page is cut from the
    // matching ones.
    return page(call, reviewsOf(productAsked(call)).filter((review) => !type || kindOf(review) === type))
  },
}
