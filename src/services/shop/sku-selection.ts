import { computed, reactive } from 'vue'
import type { Id } from '@/utils/ids'
import type { ProductAttr, ProductDetail, Sku } from './store'

/** An attribute with its values apart. */
export interface AttrChoice extends Omit<ProductAttr, 'attrValues'> {
  attrValues: string[]
  /** The chosen value. */
  index: string
}

/** What is chosen now, with how many pieces of it. */
export interface ProductSelect extends Pick<Sku, 'image' | 'price' | 'otPrice' | 'vipPrice' | 'stock'> {
  storeName: string
  /** Of the SKU; of the product where none fits. */
  unique: Id
  cart_num: number
  /** Activities only: how many of them a member may buy, and how many are left. */
  num?: number
  quota?: number
}

/** What the popup shows in which a SKU is chosen. */
export interface SkuSelection {
  /** It is open. */
  cartAttr: boolean
  productAttr: AttrChoice[]
  productSelect: ProductSelect
}

/** The choice of edition and quantity on a product's page, beginning with the first value of each attribute. */
export function createSkuSelection({ productInfo, productAttr, productValue }: ProductDetail) {
  const skus: Partial<Record<string, Sku>> = productValue ?? {}
  const attributes = (productAttr ?? []).map((attr) => {
    const attrValues = attr.attrValues.split(',')
    return { ...attr, attrValues, index: attrValues[0]! }
  })
  const { id, storeName, image, price, otPrice, vipPrice, stock = 0 } = productInfo
  const attr = reactive<SkuSelection>({
    cartAttr: false,
    productAttr: attributes,
    productSelect: { storeName, image, price, otPrice, vipPrice, stock, unique: id ?? '', cart_num: 1 },
  })

  const selection = reactive({
    attr,
    /** Every SKU that is sold. */
    skuArr: Object.values(skus) as Sku[],
    /** The one that the pictures start with. */
    selectSku: undefined as Sku | undefined,
    /** The key of the chosen SKU; empty while none fits. */
    attrValue: '',
    attrTxt: computed((): string => (selection.attrValue ? '已选择' : '请选择')),
    hasStock: (): boolean => !attributes.length || Number(skus[selection.attrValue]?.stock) > 0,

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

    attrVal({ indexw, indexn }: { indexw: number; indexn: number }): void {
      const changed = attr.productAttr[indexw]!
      changed.index = changed.attrValues[indexn]!
    },
    ChangeAttr(key: string): void {
      const sku = skus[key]
      const { image, price, otPrice, vipPrice, stock } = sku ?? { ...productInfo, stock: attributes.length ? 0 : productInfo.stock }
      Object.assign(attr.productSelect, { image, price, otPrice, vipPrice, stock: stock ?? 0, unique: sku?.id ?? id ?? '', cart_num: 1 })
      selection.selectSku = sku
      selection.attrValue = sku ? key : ''
    },
    ChangeCartNum(isMore: boolean): void {
      const { productSelect } = attr
      const sku = skus[selection.attrValue]
      if (!sku && attributes.length) return
      const limit = Number((sku ?? productSelect).stock) || 0
      const wanted = Number(productSelect.cart_num) + (isMore ? 1 : -1)
      productSelect.cart_num = Math.max(1, isMore ? Math.min(wanted, limit) : wanted)
    },
    /** The shop itself refuses more than it has. */
    iptCartNum(typed: string): void {
      attr.productSelect.cart_num = Math.max(1, parseInt(typed) || 1)
    },
    /** Chosen among the pictures: the quantity and the list price stay. */
    changeSwitch(position: number): void {
      const sku = selection.skuArr[position]!
      const { id: unique, suk, image, price, vipPrice, stock } = sku
      suk.split(',').forEach((value, index) => attr.productAttr[index] && (attr.productAttr[index].index = value))
      Object.assign(attr.productSelect, { image, price, vipPrice, stock, unique })
      selection.selectSku = sku
      selection.attrValue = suk
    },
  })

  if (attributes.length) selection.ChangeAttr(attributes.map(({ index }) => index).join(','))
  return selection
}

export type ProductSelection = ReturnType<typeof createSkuSelection>
