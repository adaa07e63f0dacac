import { shopRecord, shopRows } from '@/calls'
import type { Id } from '@/utils/ids'

/** What the shop writes about its products. */
export interface ShopArticle {
  id: Id
  title: string
  createTime: string
  imageInput: string
}

export interface WholeArticle extends ShopArticle {
  author: string
  /** How often it was read. */
  visit: number
  content: string
  /** Of the product that it is about; 0 without one. */
  productId?: Id | null
}

export const getArticleHotList = shopRows<ShopArticle>('misc/getArticleHotList')

/** `id`: of the article that it opens. */
export const getArticleBannerList = shopRows<Pick<ShopArticle, 'id' | 'imageInput'>>('misc/getArticleBannerList')

export const getArticleCategoryList = shopRows<{ id: Id; name: string }>('misc/getArticleCategoryList')

/** By the `cid` of their category. */
export const getArticleList = shopRows<ShopArticle>('misc/getArticleList')

export const getArticleDetails = shopRecord<WholeArticle>('misc/getArticleDetails', undefined, 'title')
