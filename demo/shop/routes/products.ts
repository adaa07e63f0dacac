import { findMember } from '../../account/access'
import { hotWords } from '../../data/products'
import { same, text } from '../../fields'
import { ok, page, type Call, type Routes } from '../../topic'
import { activityRecord } from '../activities'
import { stockLeft } from '../orders'
import { isDigital, listed, neededProduct, pictureOf, picturesOf, productRow, type Product, type Sku } from '../products'
import { favourites } from './favourites'

const delivery = ['发货', '每天下午四点前下单，当天发出']
const access = { course: ['学习', '购买后在“我的课程”中学习'], membership: ['使用', '支付后即可在题库中使用'] }

function contentOf(product: Product): string {
  const { id, name, info, kind } = product
  const rows = [['名称', name], ['特点', info], kind === 'course' || kind === 'membership' ? access[kind] : delivery]
  const cells = rows.map(([label, value]) => `<tr><td>${label}</td><td>${value}</td></tr>`).join('')
  const picture = isDigital(product) ? '' : `<p><img src="${pictureOf(id, 'inside')}" alt=""></p>`
  return `<p>${info}。</p>${picture}<table>${cells}</table>`
}

function detailOf(call: Call, product: Product) {
  const { id, name, info, image, film, unit, attributes, skus, activities, reward } = product
  const { price, otPrice, vipPrice, sales, ficti } = product
  const left = (sku: Pick<Sku, 'id' | 'stock'>): number => stockLeft(call, sku)
  const pictures = picturesOf(product)
  return {
    productInfo: {
      id, image, price, otPrice, vipPrice, sales, ficti,
      stock: skus.length ? skus.reduce((sum, sku) => sum + left(sku), 0) : left(product),
      storeName: name,
      storeInfo: info,
      sliderImage: JSON.stringify(film ? [film, ...pictures] : pictures),
      content: contentOf(product),
      unitName: unit,
    },
    productAttr: attributes.map(([attrName, ...values], index) => ({
      id: id * 10 + index, productId: id, attrName, attrValues: values.join(','),
    })),
    productValue: Object.fromEntries(skus.map((sku) => [sku.suk, { ...sku, productId: id, stock: left(sku) }])),
    priceName: reward,
    activityAllH5: activities.map((activity) => activityRecord(activity, price)),
  }
}

const soldOf = ({ sales, ficti }: Product): number => sales + ficti

/** Every word that was typed occurs in what the list shows or the page says. */
function search(keyword: string): Product[] {
  const words = keyword.trim().split(/\s+/)
  return listed.filter(({ name, info }) => words.every((word) => `${name} ${info}`.includes(word)))
}

/** The shop's products, and the lists that lead to them. */
export const routes: Routes = {
  'GET /api-shop/front/store/getProductDetail': (call) => {
    const product = neededProduct(call.data.id)
    const member = findMember(call)
    const userCollect = member ? favourites(member).some(({ productId }) => same(productId, product.id)) : false
    return ok({ ...detailOf(call, product), userCollect })
  },

  // These give the type of an activity as a number.
  'GET /api-shop/front/store/getProductGood': () =>
    ok({
      list: listed.filter(({ recommended }) => recommended).map(productRow).map((row) => ({
        ...row, activityH5: row.activityH5 && { ...row.activityH5, type: Number(row.activityH5.type) },
      })),
    }),

  'GET /api-shop/front/store/getProductHot': (call) => page(call, listed.toSorted((a, b) => soldOf(b) - soldOf(a)).map(productRow)),

  'GET /api-shop/front/store/getProductslist': (call) => page(call, search(text(call.data.keyword)).map(productRow)),

  'GET /api-shop/front/store/getSearchKeyword': () => ok(hotWords.map((title) => ({ title }))),
}
