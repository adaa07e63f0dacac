/*
 * Asks for a product's review counts and its latest review, and joins both into one reactive
 * object for a page. The two requests share the product id as their parameter, and `load` runs
 * them together. A separate call lists reviews by kind.
 */
import { computed, reactive } from 'vue'
import { shopRecord, shopRows } from '@/calls'
import { useAnswer } from '@/page'
import type { Id } from '@/utils/ids'

export interface Review {
  avatar: string
  nickname: string
  /** 1 to 5 stars. */
  score: number
  sku?: string
  comment: string
  pics?: string[]
  createTime: string
  merchantReplyContent?: string
}

export interface ReviewCounts {
  sumCount: number
  goodCount: number
  inCount: number
  poorCount: number
  /** Share of good reviews, 0 to 1. */
  replyChance: number
  /** Sum of the stars of all reviews. */
  replyStar: number
}

/**
 * Shared by the latest review and the list, so that both give `score` as a number and `pics` as a
 * list.
 */
const review = { score: 'number', pics: 'list' } as const

/** The latest review of a product. */
const getReplyProduct = shopRecord<{ productReply: Review | null }>('store/getReplyProduct', { productReply: review })

export const getReplyConfig = shopRecord<ReviewCounts>('store/getReplyConfig', {
  sumCount: 'number',
  goodCount: 'number',
  inCount: 'number',
  poorCount: 'number',
  replyStar: 'number',
})

/** `type`: 0 all, 1 good, 2 medium, 3 poor. */
export const getReplyList = shopRows<Review>('store/getReplyList', review)

/** What buyers think of a product, for `<ProductReviews>`. */
export function useProductReviews(productId: () => Id) {
  // Without an id there are no parameters, so nothing is asked for a blank product.
  const asking = () => (productId() ? { id: productId() } : undefined)
  const counts = useAnswer(getReplyConfig, asking, { whenMissing: true, stays: true })
  const latest = useAnswer(getReplyProduct, asking, { whenMissing: true, stays: true })
  // `state` and `reason` tell of the counts alone; a failed request for the latest review doesn't
  // show in them.
  return reactive({
    productId: computed(productId),
    counts: computed(() => counts.data),
    latest: computed(() => latest.data?.productReply),
    state: computed(() => counts.state),
    reason: computed(() => counts.reason),
    // Both start at once, and it is done when the slower one is.
    async load(): Promise<void> {
      await Promise.all([counts.load(), latest.load()])
    },
  })
}

export type ProductReviews = ReturnType<typeof useProductReviews>
