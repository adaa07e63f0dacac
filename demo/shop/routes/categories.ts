/*
 * Lists the shelves as a tree of two levels and draws a picture for each category below a shelf.
 * The list writes an address with the category's id into `extra`, and the second route compares
 * that id with the name it is asked for, so both must keep to the same form of file name.
 */
import { shelves } from '../../data/shelves'
import { colours, drawn, figure } from '../../drawing'
import { same } from '../../fields'
import { ok, Refusal, type Routes } from '../../topic'

/**
 * A parent of 0 means a shelf itself: its path is /0/ and it has no picture, while a category
 * under shelf 5 gets /0/5/.
 */
const category = (id: number, name: string, sort: number, parent = 0) => ({
  id,
  name,
  sort,
  pid: parent,
  path: parent ? `/0/${parent}/` : '/0/',
  type: 1,
  url: '',
  extra: parent ? `/static/categories/${id}.svg` : '',
  status: true,
})

/** By what the shop's products are sorted, and the pictures of it. */
export const routes: Routes = {
  'GET /api-shop/front/store/getCategoryList': () =>
    ok(
      shelves.map(({ id, name, below }, index) => ({
        ...category(id, name, index),
        child: below.length ? below.map((entry, place) => category(entry.id, entry.name, place, id)) : null,
      })),
    ),

  'GET /static/categories/:name': ({ params }) => {
    const entry = shelves.flatMap(({ below }) => below).find(({ id }) => same(`${id}.svg`, params.name))
    if (!entry) throw new Refusal(404, '没有找到相关数据', 404)
    // The remainder keeps the index within the list, and one id gets the same pair of colours at
    // each request.
    const [light, dark] = colours[entry.id % colours.length]!
    return drawn(`<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="0 0 240 240" color="${light}">
<linearGradient id="a" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
<path fill="url(#a)" d="M0 0h240v240H0z"/>${figure(entry.picture, 30, 30, 180)}</svg>`)
  },
}
