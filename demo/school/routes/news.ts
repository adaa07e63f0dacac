/*
 * Builds a school's news from templates: articles about one major, followed by general ones for
 * everybody. The lists and the lookup of a single article go through `newsAbout`, which gives out
 * ids, filters by the call and fills in the texts. Opening an article only raises a counter, which
 * `newsRow` adds to the article's own number whenever a row is built. No finished rows are stored.
 */
import { findLesson } from '../../course/lessons'
import type { Major } from '../../data/majors'
import { articleId, generalNews, majorNews, newsTypes, type Article } from '../../data/news'
import { addDays, dateTimeText, daysFromNow, nextYearly } from '../../dates'
import { number, same, text } from '../../fields'
import { ok, page, pageOf, remember, type Call, type Routes } from '../../topic'
import { findMajor } from '../catalogue'

/** How often each article has been opened here, by its id. */
const reads = remember('news reads', () => new Map<number, number>())

/**
 * Without a major both placeholders become empty text, so general articles shouldn't depend on
 * them. The date is counted back from today at 09:30, so articles keep their age however long the
 * demo runs.
 */
function newsRow(call: Call, article: Article, newsId: number, major?: Major) {
  const year = major ? nextYearly(major.examDay).getFullYear() : ''
  const fill = (words: string): string => words.replaceAll('{major}', major?.majorName ?? '').replaceAll('{year}', String(year))
  const picUrl = article.picture && `/static/images/news/${article.picture}.svg`
  return {
    newsId,
    title: fill(article.title),
    memo: fill(article.memo),
    picUrl,
    createTime: dateTimeText(addDays(daysFromNow(0, '09:30'), -article.daysAgo)),
    readNum: article.readNum + (reads(call).get(newsId) ?? 0),
    remark: (picUrl ? `<p><img src="${picUrl}" alt=""></p>` : '') + article.paragraphs.map((paragraph) => `<p>${fill(paragraph)}</p>`).join(''),
  }
}

/** Of a province only what is about it alone; of a type also what is below it. */
const isAsked = ({ data }: Call, { province, type }: Article): boolean =>
  (!text(data.province) || province === data.province) && (!text(data.typeId) || [type, Math.floor(type / 10)].includes(number(data.typeId)))

/**
 * Ids are given before filtering, from an article's place in its table. The same article so keeps
 * its id whatever province or type is asked for.
 */
function newsAbout(call: Call, major: Major | undefined) {
  const own = major ? majorNews.map((article, place) => ({ article, newsId: articleId(major.majorId, place), major })) : []
  const all = [...own, ...generalNews.map((article, index) => ({ article, newsId: index + 1, major: undefined }))]
  return all.filter(({ article }) => isAsked(call, article)).map(({ article, newsId, major: about }) => newsRow(call, article, newsId, about))
}

/** The article in which a lesson consists. */
function articleOf(chapterId: number): number | undefined {
  // `article` can only be set if a lesson was found, which is why `course` may be asserted in the
  // next line.
  const { article, course } = findLesson(chapterId) ?? {}
  return article === undefined ? undefined : articleId(course!.major.majorId, article)
}

/**
 * Finds an article by its own id or, if that is missing or 0, by the lesson that shows it.
 * Dividing by 100 leads back to the major: 140103 gives 1401, while the general article 3 gives 0.
 * The filters of `newsAbout` apply here too, so a province or type in the call can hide the
 * article.
 */
function findNews(call: Call) {
  const id = number(call.data.newsId) || articleOf(number(call.data.modelId))
  return newsAbout(call, findMajor(Math.floor(number(id) / 100))).find(({ newsId }) => same(newsId, id))
}

/**
 * Compares the dates as text, so it relies on `dateTimeText` writing them in a form that sorts by
 * time. The hot list does without it and keeps the major's own articles in front.
 */
const newestFirst = (news: ReturnType<typeof newsAbout>) => news.toSorted((one, other) => other.createTime.localeCompare(one.createTime))

/** Articles of the school. */
export const routes: Routes = {
  'GET /api-pro/school/org/news/list': (call) => page(call, newestFirst(newsAbout(call, findMajor(call.data.majorId)))),
  'GET /api-pro/school/org/news/hot/list': (call) => ok(pageOf(call, newsAbout(call, findMajor(call.data.majorId)))),

  /** All that concerns a learner, whose exam each call names. */
  'GET /consume2/member/getOrgNews': (call) => {
    // The total is that of the whole list, before a page is cut from it.
    const news = newestFirst(newsAbout(call, findMajor(call.data.specialtyId)))
    return ok({ data: pageOf(call, news), total: news.length })
  },

  'GET /api-pro/school/org/news/type/list': ({ data }) => {
    // No parent, or 0, asks for the top types; an unknown parent has none below it.
    const types = number(data.parentId) ? (newsTypes.find(({ newsTypeId }) => same(newsTypeId, data.parentId))?.children ?? []) : newsTypes
    return ok(types.map(({ newsTypeId, typeName }) => ({ newsTypeId, typeName })))
  },

  'GET /api-pro/school/org/news/getNews': (call) => ok(findNews(call) ?? null),

  'GET /api-pro/school/org/news/read': (call) => {
    const { newsId } = findNews(call) ?? {}
    // An unknown article counts nothing, yet the call still succeeds.
    if (newsId) reads(call).set(newsId, (reads(call).get(newsId) ?? 0) + 1)
    return ok()
  },
}
