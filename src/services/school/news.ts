import { endpoint } from '@/calls/request'
import { navigation } from '@/runtime'
import type { Id } from '@/utils/ids'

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

export const openNews = ({ newsId, title, createTime: time, readNum: number }: NewsItem): Promise<boolean> =>
  navigation.open('/packages/home/pages/newsDetail/newsDetail', { newsId, title, time, number })

export const getNews = endpoint<NewsItem[]>('GET', '/api-pro/school/org/news/list', { noCheckAuth: true })
export const getHotNews = endpoint<NewsItem[]>('GET', '/api-pro/school/org/news/hot/list', { noCheckAuth: true })
