/*
 * Serves the shop's articles: the most visited, the banners, the categories, a category's list and
 * the full text. All of it is read from fixed data and nothing is changed. `row` makes the short
 * form that lists and the detail page share, and `contentOf` builds the HTML of the text.
 */
import { articleBanners, articleCategories, shopArticles, type ShopArticle } from '../../data/shop-articles'
import { dayText, daysFromNow } from '../../dates'
import { drawn } from '../../drawing'
import { number } from '../../fields'
import { ok, page, Refusal, type Routes } from '../../topic'
import { pictureOf } from '../products'

/** Their ids are their places, from 1 on. */
const rows = shopArticles.map((article, index) => ({ ...article, id: index + 1 }))

/**
 * The date is counted back from today, so an article with `daysAgo` 3 is always three days old.
 */
const row = ({ id, title, daysAgo, productId }: (typeof rows)[0]) => ({
  id,
  title,
  createTime: dayText(daysFromNow(-daysAgo)),
  imageInput: pictureOf(productId, 'inside'),
})

function contentOf({ paragraphs, table = [], productId }: ShopArticle): string {
  // The first paragraph is set apart because the picture goes right after it. An article needs at
  // least one paragraph, which also serves as its synopsis.
  const [first, ...others] = paragraphs.map((text) => `<p>${text}</p>`)
  // Without a table there are no rows, and the `table` element is left out altogether.
  const lines = table.map((cells) => `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`)
  return `${first}<p><img src="${pictureOf(productId, 'inside')}" alt=""></p>${others.join('')}${lines.length ? `<table>${lines.join('')}</table>` : ''}`
}

/** What the shop writes about its books. */
export const routes: Routes = {
  'GET /api-shop/front/misc/getArticleHotList': () =>
    ok({
      list: rows
        .toSorted((a, b) => b.visit - a.visit)
        .slice(0, 6)
        .map(row),
    }),

  'GET /api-shop/front/misc/getArticleBannerList': () =>
    ok({ list: articleBanners.map(({ article, picture }) => ({ id: rows[article]!.id, imageInput: `/static/images/banners/${picture}.svg` })) }),

  'GET /api-shop/front/misc/getArticleCategoryList': () => ok({ list: articleCategories }),

  'GET /api-shop/front/misc/getArticleList': (call) => page(call, rows.filter(({ category }) => category === number(call.data.cid)).map(row)),

  'GET /api-shop/front/misc/getArticleDetails': ({ data }) => {
    const article = rows.find(({ id }) => id === number(data.id))
    if (!article) throw new Refusal(500, '文章不存在')
    const { visit, paragraphs, isGeneral, productId } = article
    // A general article reports product 0, though its pictures still come from the product it is
    // filed under.
    return ok({ ...row(article), visit, author: '备考书店', synopsis: paragraphs[0], content: contentOf(article), productId: isGeneral ? 0 : productId })
  },

  'GET /static/images/share-info.png': () =>
    drawn(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 750 420" width="750" height="420">
<path fill="none" stroke="#fff" stroke-width="10" stroke-linecap="round" stroke-linejoin="round" d="M470 250C590 240 660 170 680 60M640 96l40-40 30 48"/>
<text x="375" y="330" text-anchor="middle" font-family="sans-serif" font-size="40" fill="#fff">点击右上角，分享给朋友</text></svg>`),
}
