import { remember } from '../topic'

/** What a member has written of a product that they have bought. */
export interface OwnReview {
  userId: number
  productId: number
  avatar: string
  nickname: string
  score: number
  sku: string
  comment: string
  pics: string[]
  createTime: string
}

/** The newest first. */
export const ownReviews = remember('own reviews', () => [] as OwnReview[])
