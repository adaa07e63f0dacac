import { computed, reactive, shallowRef, watch, type ShallowRef } from 'vue'
import { toast } from '@/runtime'
import type { Id } from '@/utils/ids'
import type { ProductAttr, ProductInfo, Sku } from './products'

/** What there is to choose from: a product as the shop answers it, or an activity that is told in the same words. */
export interface SkuOffer {
  /** `id`: of the product, which stands for its SKU where it has none. */
  productInfo: Pick<ProductInfo, 'id' | 'storeName' | 'image' | 'price' | 'otPrice' | 'vipPrice' | 'stock' | 'unitName'> & Quota
  productAttr?: ProductAttr[] | null
  productValue?: Record<string, Sku> | null
  /** Of an activity: how many pieces one purchase may have. */
  num?: number
  /** More than that can be typed, and is refused when it is bought; else the field goes back to `num`. */
  keepsTyped?: boolean
  /** Begins with the first SKU that can be had, as activities always do, not with the first value of each attribute. */
  startsInStock?: boolean
}

/** Of an activity: how many are left, and how many of them a member may buy. */
type Quota = Pick<Sku, 'quota' | 'quotaShow'>

/** An attribute with its values apart. */
export interface AttrChoice extends Omit<ProductAttr, 'attrValues'> {
  attrValues: string[]
  /** The chosen value. */
  index: string
}

/** What is chosen now, with how many pieces of it. */
export interface ProductSelect extends Quota, Pick<Sku, 'image' | 'price' | 'otPrice' | 'vipPrice' | 'stock'> {
  storeName: string
  /** Of the SKU; of the product where none fits. */
  unique: Id
  cart_num: number
  /** Activities only: how many pieces one purchase may have. */
  num?: number
}

/** What the popup shows in which a SKU is chosen. */
export interface SkuSelection {
  /** It is open. */
  cartAttr: boolean
  productAttr: AttrChoice[]
  productSelect: ProductSelect
}

/** How many can be had: of an activity no more than its quota. */
export const available = ({ stock, quota }: { stock?: number } & Quota): number => Math.min(Number(stock) || 0, Number(quota ?? Infinity))

/** The choice of edition and quantity on a product's page. */
export function createSkuSelection({ productInfo, productAttr, productValue, num, keepsTyped, startsInStock }: SkuOffer) {
  const isActivity = num !== undefined
  const limit = isActivity ? Math.max(1, num) : Infinity
  const limited = `${isActivity ? limit : ''}${productInfo.unitName ?? ''}`
  const skus: Partial<Record<string, Sku>> = productValue ?? {}
  const keys = Object.keys(skus)
  const skuArr = Object.values(skus) as Sku[]
  const attributes = (productAttr ?? []).map((attr) => ({ ...attr, attrValues: attr.attrValues.split(','), index: '' }))
  const { id = '', storeName } = productInfo

  /** Of a SKU; where none fits, of the product, which then can't be had. */
  function factsOf(sku: Sku | undefined): Omit<ProductSelect, 'storeName' | 'cart_num' | 'num'> {
    const { image, price, otPrice, vipPrice, stock = 0, quota, quotaShow } = sku ?? productInfo
    const facts = { image, price, otPrice, vipPrice, stock, quota, quotaShow, unique: sku?.id ?? id }
    if (sku || !attributes.length) return facts
    return { ...facts, stock: 0, ...(isActivity && { quota: 0, quotaShow: 0 }) }
  }

  const attr = reactive<SkuSelection>({
    cartAttr: false,
    productAttr: attributes,
    productSelect: { storeName, num: isActivity ? limit : undefined, cart_num: 1, ...factsOf(undefined) },
  })

  const selection = reactive({
    attr,
    /** Every SKU that is sold. */
    skuArr,
    /** The one that the pictures start with. */
    selectSku: undefined as Sku | undefined,
    /** The key of the chosen SKU; empty while none fits. */
    attrValue: '',
    attrTxt: computed((): string => (selection.attrValue ? '已选择' : '请选择')),
    isSoldOut: computed((): boolean => available(attr.productSelect) <= 0),

    open(): void {
      attr.cartAttr = true
    },
    close(): void {
      attr.cartAttr = false
    },
    /** A button that buys is pressed: the first press opens the popup, the next one closes it and acts. Returns whether it acts. */
    press(): boolean {
      attr.cartAttr = !attr.cartAttr
      return !attr.cartAttr
    },
    /** Why what is chosen can't be bought; empty when nothing speaks against it. */
    refusal(): string {
      if (attr.productSelect.cart_num > limit) return `该商品每人限购${limited}`
      if (!attributes.length || (selection.attrValue && !selection.isSoldOut)) return ''
      return isActivity && !selection.attrValue ? '请选择属性' : '产品库存不足，请选择其它'
    },

    /** A value of an attribute is tapped, each named by its place. */
    attrVal({ indexw, indexn }: { indexw: number; indexn: number }): void {
      const changed = attr.productAttr[indexw]!
      changed.index = changed.attrValues[indexn]!
      selection.ChangeAttr(attr.productAttr.map(({ index }) => index).join(','))
    },
    ChangeAttr(key: string): void {
      const sku = skus[key]
      Object.assign(attr.productSelect, factsOf(sku), { cart_num: isActivity && !sku ? 0 : 1 })
      selection.selectSku = sku
      selection.attrValue = sku ? key : ''
    },
    ChangeCartNum(isMore: boolean): void {
      const { productSelect } = attr
      if (attributes.length && !selection.attrValue) return
      if (isMore && productSelect.cart_num >= limit) return void toast(`该商品每次限购${limited}`)
      const wanted = productSelect.cart_num + (isMore ? 1 : -1)
      productSelect.cart_num = Math.max(1, isMore ? Math.min(wanted, limit, available(productSelect)) : wanted)
    },
    /** The shop itself refuses more than it has. */
    iptCartNum(typed: string): void {
      const wanted = Math.max(1, parseInt(typed) || 1)
      if (wanted > limit) void toast(`该商品每次限购${limited}`)
      attr.productSelect.cart_num = keepsTyped ? wanted : Math.min(wanted, limit)
    },
    /** Chosen among the pictures: the quantity and the list price of a product stay. */
    changeSwitch(position: number): void {
      const { otPrice, cart_num } = attr.productSelect
      choose(keys[position]!)
      if (!isActivity) Object.assign(attr.productSelect, { otPrice, cart_num })
    },
    /** The same was offered anew, say to somebody who has signed in: what was chosen stays chosen if it is still sold. */
    resume(former: { attr: SkuSelection; attrValue: string }): void {
      attr.cartAttr = former.attr.cartAttr
      if (former.attrValue ? !skus[former.attrValue] : attributes.length) return
      if (former.attrValue) choose(former.attrValue)
      attr.productSelect.cart_num = former.attr.productSelect.cart_num
    },
  })

  function choose(key: string): void {
    const values = key.split(',')
    for (const [index, changed] of attr.productAttr.entries()) changed.index = values[index] ?? ''
    selection.ChangeAttr(key)
  }

  const first = (startsInStock ?? isActivity) ? keys.find((key) => available(skus[key]!) > 0) : attributes.map(({ attrValues }) => attrValues[0]).join(',')
  if (attributes.length || first) choose(first ?? '')
  return selection
}

export type ProductSelection = ReturnType<typeof createSkuSelection>

/** The choice on a page whose offer is still on its way, and may come again. */
export function useSkuSelection(offer: () => SkuOffer | undefined): ShallowRef<ProductSelection | undefined> {
  const shown = shallowRef<ProductSelection>()
  watch(
    offer,
    (now) => {
      if (!now) return
      const selection = createSkuSelection(now)
      if (shown.value) selection.resume(shown.value)
      shown.value = selection
    },
    { immediate: true },
  )
  return shown
}
