/*
 * Tells what buyers think of a product: the first review, figures about all of them, and a list by
 * kind. The three routes build the same list with `reviewsOf`, members' own reviews ahead of the
 * prepared texts, so figures and list agree. The prepared ones take buyer, picture and SKU from
 * their position and therefore look the same on each call, apart from dates that move along with
 * today.
 */
import { buyers, reviewTexts, type ReviewText } from '../../data/reviews'
import { addDays, dateTimeText, daysFromNow } from '../../dates'
import { number } from '../../fields'
import { ok, page, Refusal, type Call, type Routes } from '../../topic'
import { findProduct, picturesOf, type Product } from '../products'
import { ownReviews } from '../reviews'

/**
 * These numbers are also what `getReplyList` takes as its type, where 0 is left free for all
 * reviews.
 */
const GOOD = 1
const MEDIUM = 2
const POOR = 3

/**
 * Scores of 4 and 5 are good, 3 is medium, and everything lower is poor.
 */
const kindOf = ({ score }: Pick<ReviewText, 'score'>): number => (score > 3 ? GOOD : score === 3 ? MEDIUM : POOR)

function productAsked(call: Call): Product {
  const product = findProduct(call.data.id)
  // An unknown id ends the call here, so the routes can build the reviews without asking whether
  // there is a product.
  if (!product) throw new Refusal(500, '商品不存在')
  return product
}

/** The service keeps them as one text, so that none at all come as one empty address. */
const photosOf = (product: Product, count = 0): string[] => (count ? picturesOf(product).slice(0, count) : [''])

/** The newest first; those of members before all others. */
const reviewsOf = (call: Call, product: Product) => [
  ...ownReviews(call)
    .filter(({ productId }) => productId === product.id)
    .map(({ userId: _author, ...review }) => ({ ...review, pics: review.pics.length ? review.pics : [''], merchantReplyContent: '' })),
  ...reviewTexts[product.kind].slice(0, product.reviews).map((text, index) => ({
    avatar: `/static/images/avatars/${(index % 6) + 1}.svg`,
    nickname: buyers[index % buyers.length],
    score: text.score,
    sku: product.skus[index % product.skus.length]?.suk ?? '',
    comment: text.comment,
    pics: photosOf(product, text.pictures),
    createTime: dateTimeText(addDays(daysFromNow(0, `${8 + (index % 14)}:26`), -1 - index * 3)),
    merchantReplyContent: text.reply ?? '',
  })),
]

/** What buyers think of a product. */
export const routes: Routes = {
  'GET /api-shop/front/store/getReplyProduct': (call) => ok({ productReply: reviewsOf(call, productAsked(call))[0] ?? null }),

  'GET /api-shop/front/store/getReplyConfig': (call) => {
    const reviews = reviewsOf(call, productAsked(call))
    // Each review has exactly one kind, so the three counts add up to `sumCount`.
    const count = (kind: number): number => reviews.filter((review) => kindOf(review) === kind).length
    // `replyChance` is the share of good reviews to two decimals: 2 of 3 give 0.67. Without
    // reviews it is 0, as the division would give NaN. `replyStar` is the sum of the scores, not
    // their average.
    return ok({
      sumCount: reviews.length,
      goodCount: count(GOOD),
      inCount: count(MEDIUM),
      poorCount: count(POOR),
      replyChance: reviews.length ? Number((count(GOOD) / reviews.length).toFixed(2)) : 0,
      replyStar: reviews.reduce((sum, { score }) => sum + score, 0),
    })
  },

  'GET /api-shop/front/store/getReplyList': (call) => {
    const type = number(call.data.type)
    return page(
      call,
      reviewsOf(call, productAsked(call)).filter((review) => !type || kindOf(review) === type),
    )
  },
}
