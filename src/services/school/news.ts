/*
 * Lists a school's news and opens an item on its detail page with fields that the list has already
 * brought.
 */
import { endpoint } from '@/calls'
import { navigation } from '@/runtime'
import type { Id } from '@/utils/ids'

export interface NewsItem {
  newsId: Id
  title: string
  createTime: string | null
  readNum: number | null
  /** The text, as HTML. */
  remark: string
  picUrl?: string
  memo?: string
}

/**
 * A null `createTime` is passed as undefined and a null `readNum` as 0; the text itself isn't
 * handed over.
 */
export const openNews = ({ newsId, title, createTime, readNum }: NewsItem): Promise<boolean> =>
  navigation.open('/packages/home/pages/newsDetail/newsDetail', { newsId, title, time: createTime ?? undefined, number: readNum ?? 0 })

export const getNews = endpoint<NewsItem[]>('GET', '/api-pro/school/org/news/list', { noCheckAuth: true })
export const getHotNews = endpoint<NewsItem[]>('GET', '/api-pro/school/org/news/hot/list', { noCheckAuth: true })
