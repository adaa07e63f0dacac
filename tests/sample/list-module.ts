import type { Flags, Params } from '@/calls/request'
import { usePager } from '@/page/answers'
import { registerModuleCustom } from '@/runtime'
import { getHotNews, type NewsItem } from '@/services/school/news'
import { useLearner } from '@/store/learner'

/** The service answers them from the first on, so a page is the end of a longer list. */
async function getNewsPage({ pageNum, pageSize, ...params }: Params, flags: Flags): Promise<NewsItem[]> {
  const [page, size] = [Number(pageNum), Number(pageSize)]
  return (await getHotNews({ ...params, pageNum, pageSize: page * size }, flags)).slice((page - 1) * size)
}

export const useListModule = registerModuleCustom(() => {
  const about = () => ({ majorId: useLearner().curMajorId })
  return {
    news: usePager(getNewsPage, about, { covers: true, pageSize: 5 }),
    /** In a scrolling area of its own. */
    choice: usePager(getNewsPage, about, { pageSize: 5, onDemand: true }),
  }
})
