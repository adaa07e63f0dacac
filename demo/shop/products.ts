/*
 * Brings three sources into one `Product` shape: the goods list, course classes and membership
 * tiers. Goods are converted once, when the module loads, while courses and memberships are built
 * anew at each lookup. `findProduct` tries the sources in turn, `neededProduct` refuses what is
 * missing or withdrawn, and `neededSku` goes on to the variant and its regional price. Prices
 * leave here as text in yuan.
 */
import { regionOf } from '../course/course-regions'
import { classesOf, courseRow, findCourse } from '../course/courses'
import type { Course } from '../data/courses'
import { goods, type Goods } from '../data/products'
import { number } from '../fields'
import { findTier, tierPicture } from '../question/membership-tiers'
import { Refusal } from '../topic'

/** Products as the shop sells them: books and stationery, each course by its `goodsId`, and the question bank's memberships. */

export interface Sku {
  id: number
  suk: string
  image: string
  price: string
  otPrice: string
  vipPrice: string
  /**
   * Before orders are taken off; `stockLeft` does that.
   */
  stock: number
  /**
   * Set for course classes alone. Delivery gives the buyer this course, so losing it would leave a
   * paid order without one.
   */
  relevanceCourseId?: number
}

type Shared = 'id' | 'info' | 'film' | 'unit' | 'sales' | 'ficti' | 'stock' | 'attributes' | 'activities' | 'reviews'

export interface Wanted {
  productId: number
  skuId: number
  /** Of a course that doesn't cost the same everywhere. */
  regionId?: string
}

export interface Product extends Pick<Goods, Shared | 'recommended' | 'withdrawn'>, Partial<Pick<Goods, 'shelf' | 'isNew'>> {
  name: string
  /** What coupons of one category apply to. */
  kind: Goods['kind'] | 'course' | 'membership'
  image: string
  /**
   * For goods the base price, before a SKU's extra; for courses and memberships that of the first
   * SKU.
   */
  price: string
  otPrice: string
  vipPrice: string
  /** None without attributes: the product's own id then stands for its SKU. */
  skus: Sku[]
}

/**
 * Takes yuan, not cents: 12.5 becomes "12.50", and a missing amount "0.00".
 */
const yuan = (amount = 0): string => amount.toFixed(2)

/** What the pictures of a product show, beside those of its SKUs, which go by number. */
export const views = ['front', 'inside', 'points'] as const

export const pictureOf = (id: number, view: (typeof views)[number] | number): string => `/static/products/${id}-${view}.svg`

/** Nothing that anybody could send. */
export const isDigital = ({ kind }: Product): boolean => kind === 'course' || kind === 'membership'

/** A course has only its cover. */
export const picturesOf = (product: Product): string[] => (isDigital(product) ? [product.image] : views.map((view) => pictureOf(product.id, view)))

function fromGoods(item: Goods): Product {
  const { id, title, price, otPrice, vipPrice } = item
  // Ids come from the place in the list: the second SKU of product 12 is 1202. Reordering the list
  // would make existing orders point at other variants. A `vipPrice` of 0 stays 0 instead of
  // becoming the extra alone.
  const skus = item.skus.map(([suk, extra, stock], index): Sku => ({
    id: id * 100 + index + 1,
    suk,
    stock,
    image: pictureOf(id, index),
    price: yuan(price + extra),
    otPrice: yuan(otPrice + extra),
    vipPrice: yuan(vipPrice && vipPrice + extra),
  }))
  // The spread has to come first, so that the texts and the summed stock replace the raw values.
  return {
    ...item,
    skus,
    name: title.join(''),
    image: pictureOf(id, 'front'),
    price: yuan(price),
    otPrice: yuan(otPrice),
    vipPrice: yuan(vipPrice),
    stock: skus.length ? skus.reduce((sum, sku) => sum + sku.stock, 0) : item.stock,
  }
}

function classSku(course: Course, suk: string): Omit<Sku, 'id'> {
  const { courseId, icon, salePrice, primaryPrice } = courseRow(course)
  // A full class can't be bought; any other starts from 999, from which orders are still taken
  // off.
  const stock = course.full ? 0 : 999
  return { suk, stock, image: icon, price: yuan(salePrice), otPrice: yuan(primaryPrice), vipPrice: yuan(), relevanceCourseId: courseId }
}

function fromCourses(id: number): Product | undefined {
  const classes = classesOf(id)
  // The first class speaks for the whole product: its name, hours, sales and activities are shown.
  const [course] = classes
  if (!course) return undefined
  const { courseType, courseName, className, useNum, hours } = courseRow(course)
  // These names serve both as each `suk` and as the attribute's values, so a choice on the page
  // finds its variant.
  const names = classes.length > 1 ? classes.map((own) => own.className) : ['默认']
  const skus = classes.map((own, index): Sku => ({ id: id * 100 + index + 1, ...classSku(own, names[index]!) }))
  const { image, price, otPrice, vipPrice } = skus[0]!
  return {
    id,
    image,
    price,
    otPrice,
    vipPrice,
    skus,
    name: courseName,
    info: courseType === 7 ? className : `${className}，共${hours}课时`,
    kind: 'course',
    unit: '份',
    stock: skus.reduce((sum, { stock }) => sum + stock, 0),
    sales: useNum,
    ficti: 0,
    attributes: [[classes.length > 1 ? '班级' : '规格', ...names]],
    activities: (course.activities ?? []).map((type) => ({ type, id: Number(`${type}${course.courseId}`) })),
    reviews: 4,
  }
}

function fromMemberships(id: number): Product | undefined {
  const tier = findTier(id)
  if (!tier) return undefined
  const image = tierPicture(tier)
  // Items keep their own ids, since delivery hands the SKU's id to `giveMembership`. The `suk`
  // puts period before name, the same order as the attributes below.
  const skus = tier.items.map((item): Sku => ({
    id: item.id,
    image,
    stock: 999,
    suk: `${item.period},${item.name}`,
    price: yuan(item.price),
    otPrice: yuan(item.otPrice),
    vipPrice: yuan(),
  }))
  // Relies on a tier having at least one item.
  const { price, otPrice, vipPrice, stock } = skus[0]!
  return {
    id,
    image,
    price,
    otPrice,
    vipPrice,
    skus,
    stock,
    kind: 'membership',
    name: `${tier.major.majorName}题库${tier.name}会员`,
    info: tier.remark ?? '',
    unit: '份',
    sales: 0,
    ficti: 0,
    activities: [],
    reviews: 0,
    attributes: [
      ['期限', ...new Set(tier.items.map(({ period }) => period))],
      ['范围', ...new Set(tier.items.map((item) => item.name))],
    ],
  }
}

const products = goods.map(fromGoods)
/**
 * Asked first by `findProduct`, so an id in here hides a membership or course with the same
 * number.
 */
const productsById = new Map(products.map((product) => [product.id, product]))

/** What the shop's lists show. */
export const listed: Product[] = products.filter(({ withdrawn }) => !withdrawn)

/** Also one that is no longer sold. */
export const findProduct = (id: unknown): Product | undefined => productsById.get(number(id)) ?? fromMemberships(number(id)) ?? fromCourses(number(id))

export function neededProduct(id: unknown): Product {
  const product = findProduct(id)
  if (!product || product.withdrawn) throw new Refusal(500, '商品已下架')
  return product
}

/** One of the product's SKUs, or the product itself where it has none. */
export const findSku = (product: Product, skuId: number): Omit<Sku, 'otPrice'> | undefined =>
  [...product.skus, ...(product.skus.length ? [] : [{ ...product, suk: '' }])].find(({ id }) => id === skuId)

/** What an order names. */
export function neededSku({ productId, skuId, regionId }: Wanted): Omit<Sku, 'otPrice'> {
  const sku = findSku(neededProduct(productId), skuId)
  if (!sku) throw new Refusal(500, '商品规格不存在')
  const course = findCourse(number(sku.relevanceCourseId))
  const region = course && regionOf(course, regionId)
  // A region replaces name and price on a copy. The id stays, so all regions of a class draw on
  // one stock.
  return region ? { ...sku, suk: region.name, price: yuan(region.price) } : sku
}
