import type { Major } from '../../data/majors'
import { generalNews, majorNews, type Article } from '../../data/news'
import { addDays, dateTimeText, daysFromNow, nextYearly } from '../../dates'
import { ok, page, pageOf, type Routes } from '../../topic'
import { findMajor } from '../catalogue'

function newsRow(article: Article, newsId: number, major?: Major) {
  const year = major ? nextYearly(major.examDay).getFullYear() : ''
  const fill = (words: string): string => words.replaceAll('{major}', major?.majorName ?? '').replaceAll('{year}', String(year))
  const picUrl = `/static/images/news/${article.picture}.svg`
  return {
    newsId,
    title: fill(article.title),
    memo: fill(article.memo),
    picUrl,
    createTime: dateTimeText(addDays(daysFromNow(0, '09:30'), -article.daysAgo)),
    readNum: article.readNum,
    remark: `<p><img src="${picUrl}" alt=""></p>` + article.paragraphs.map((paragraph) => `<p>${fill(paragraph)}</p>`).join(''),
  }
}

const newsAbout = (major: Major | undefined) => [
  ...(major ? majorNews.map((article, index) => newsRow(article, major.majorId * 10 + index + 1, major)) : []),
  ...generalNews.map((article, index) => newsRow(article, index + 1)),
]

/** Articles of the school. */
export const routes: Routes = {
  'GET /api-pro/school/org/news/list': (call) => page(call, newsAbout(findMajor(call.data.majorId))),
  'GET /api-pro/school/org/news/hot/list': (call) => ok(pageOf(call, newsAbout(findMajor(call.data.majorId)))),
}
