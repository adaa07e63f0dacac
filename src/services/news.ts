import type { Id } from '@/utils/ids'
import { endpoint } from './request'

export interface NewsItem {
  newsId: Id
  title: string
  createTime: string
  readNum: number
  /** The text, as HTML. */
  remark: string
  picUrl?: string
  memo?: string
}

export const getHotNews = endpoint<NewsItem[]>('GET', '/api-pro/school/org/news/hot/list', { noCheckAuth: true })
