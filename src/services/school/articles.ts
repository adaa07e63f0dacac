import { endpoint, type Flags, type Params, type Reply } from '@/calls/request'
import type { NewsItem } from './news'

const getOrgNewsPage = endpoint<{ data: NewsItem[] } | null>('GET', '/consume2/member/getOrgNews')

/** All news of the school, page by page. */
export async function getOrgNews(params: Params, flags: Flags): Promise<Reply<NewsItem[]>> {
  const reply = await getOrgNewsPage(params, flags)
  const news = reply.data?.data as NewsItem[]
  return { ...reply, data: news, rows: news }
}

/** A single article, with its text. */
export const getArticle = endpoint<NewsItem | null>('GET', '/api-pro/school/org/news/getNews')
/** Counts that somebody reads it. */
export const addReadNumber = endpoint('GET', '/api-pro/school/org/news/read', { quiet: true, once: true })

/** A text as schools are used to seeing it here: each "#" is an "=". */
export const schoolText = (html: string | undefined): string => (html ?? '').replaceAll('#', '=')
