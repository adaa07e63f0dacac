/*
 * Turns one product into the record behind its page: general facts, attributes to choose from, a
 * variant for each combination, and whether the visitor has it among their favourites. Stock is
 * reckoned from the orders at the time of the call, so the result holds only for that moment.
 */
import { findMember } from '../account/access'
import type { Call } from '../topic'
import { stockOf } from './activities'
import { stockLeft } from './orders'
import { isDigital, pictureOf, picturesOf, type Product } from './products'
import { favourites } from './routes/favourites'

/** A product as its own page is told it, and the pages of its activities. */

const delivery = ['发货', '每天下午四点前下单，当天发出']
const access = { course: ['学习', '购买后在“我的课程”中学习'], membership: ['使用', '支付后即可在题库中使用'] }

function contentOf(product: Product): string {
  const { id, name, info, kind } = product
  // Courses and memberships get a row on how to use them; whatever else is sold gets the one on
  // dispatch.
  const rows = [['名称', name], ['特点', info], kind === 'course' || kind === 'membership' ? access[kind] : delivery]
  const cells = rows.map(([label, value]) => `<tr><td style="width:4em">${label}</td><td>${value}</td></tr>`).join('')
  const picture = isDigital(product) ? '' : `<p><img src="${pictureOf(id, 'inside')}" alt=""></p>`
  return `<p>${info}。</p>${picture}<table>${cells}</table>`
}

export function productDetail(call: Call, product: Product) {
  const { id, name, info, image, film, unit, attributes, skus } = product
  const { price, otPrice, vipPrice, sales, ficti } = product
  // A film goes before the pictures, and the whole list is sent as JSON text.
  const pictures = picturesOf(product)
  const member = findMember(call)
  // Attribute ids leave room for ten to a product: the second attribute of product 12 is 121.
  // Variants are keyed by `suk`, and without a member `userCollect` is false.
  return {
    productInfo: {
      id,
      image,
      price,
      otPrice,
      vipPrice,
      sales,
      ficti,
      stock: stockOf(call, product),
      storeName: name,
      storeInfo: info,
      sliderImage: JSON.stringify(film ? [film, ...pictures] : pictures),
      content: contentOf(product),
      unitName: unit,
    },
    productAttr: attributes.map(([attrName, ...values], index) => ({
      id: id * 10 + index,
      productId: id,
      attrName,
      attrValues: values.join(','),
    })),
    productValue: Object.fromEntries(skus.map((sku) => [sku.suk, { ...sku, productId: id, stock: stockLeft(call, sku) }])),
    userCollect: member ? favourites(member).some(({ productId }) => productId === id) : false,
  }
}
