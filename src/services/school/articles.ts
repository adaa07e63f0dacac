import { endpoint, innerRows } from '@/calls'
import { config } from '@/config'
import type { NewsItem } from './news'

/** All news of the school, page by page. */
export const getOrgNews = innerRows<NewsItem>('/consume2/member/getOrgNews')

/** A single article, with its text. */
export const getArticle = endpoint<NewsItem | null>('GET', '/api-pro/school/org/news/getNews')
/** Counts that somebody reads it. */
export const addReadNumber = endpoint('GET', '/api-pro/school/org/news/read', { quiet: true, once: true })

export const pictureOf = ({ picUrl }: NewsItem): string => picUrl || `${config.imageUrl}/home/news.svg`

/** A text as schools are used to seeing it here: each "#" is an "=". In the code of a character it stays. */
export const schoolText = (html: string | undefined): string => (html ?? '').replace(/(&#\w+;)|#/g, (_, code?: string) => code ?? '=')
