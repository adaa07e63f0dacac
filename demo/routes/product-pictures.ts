/*
 * Draws a product's picture on request as an SVG with its name and view number.
 */
import { escapeHtml, number } from '../fields'
import { findProduct } from '../products'
import { Refusal, Reply, type Routes } from '../topic'

/** Pictures of the products. */
export const routes: Routes = {
  'GET /static/products/:name': ({ params }) => {
    // A name such as 12-2.svg asks for view 2 of product 12.
    const [id, view] = params.name!.replace('.svg', '').split('-').map(number)
    const product = findProduct(id)
    if (!product) throw new Refusal(404, '没有找到相关数据', 404)
    // The product's name is escaped because it becomes part of the markup.
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="750" height="750" viewBox="0 0 750 750"><path fill="#dbe7ff" d="M0 0h750v750H0z"/>
<text x="375" y="375" text-anchor="middle" font-family="sans-serif" font-size="48">${escapeHtml(product.name)} ${view}</text></svg>`
    return new Reply(200, svg, { 'content-type': 'image/svg+xml;charset=UTF-8', 'cache-control': 'public,max-age=86400' })
  },
}
