import { endpoint } from '@/services/request'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { createPager, type PageRequest } from '@/utils/pager'

interface Article {
  title: string
  remark: string
}

const getHotNews = endpoint<Article[]>('GET', '/api-pro/school/org/news/hot/list')

/** The service answers them from the first on, so a page is the end of a longer list. */
async function load({ pageNum, pageSize }: PageRequest): Promise<Article[] | undefined> {
  const { code, data } = await getHotNews({ majorId: useLearner().curMajorId, pageNum, pageSize: pageNum * pageSize })
  return code === 200 ? data.slice((pageNum - 1) * pageSize) : undefined
}

export const useListModule = registerModuleCustom('listModule', () => ({
  news: createPager({ load, pageSize: 5 }),
  /** In a scrolling area of its own. */
  choice: createPager({ load, pageSize: 5 }),
}))
