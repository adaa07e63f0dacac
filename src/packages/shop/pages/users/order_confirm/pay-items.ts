/*
 * Turns the shop's answer into the ways to pay by pairing each with its setting and keeping those
 * that are on, in the order WeChat, balance, Alipay.
 */
import { isIos } from '@/runtime'
import type { PayType, PreOrderAnswer } from '@/services/shop/order'
import type { Glyph } from '@/styles/glyphs'

/** A way to pay. */
export interface PayItem {
  value: PayType
  name: string
  icon: Glyph
  title: string
}

/**
 * The setting may be a number or a string: 1 and '1' are on, while 0, '0' and 'true' are off, as
 * parseInt gives 0 or NaN for them.
 */
const isOn = (setting: string | number): boolean => Number.parseInt(String(setting)) === 1

/** Those that the shop takes. On an iPhone it is always the balance alone. */
export function payItems({ orderInfoVo, payWeixinOpen, yuePayStatus, aliPayStatus }: PreOrderAnswer): PayItem[] {
  const weixin = { value: 'weixin', name: '微信支付', icon: 'weixin2', title: '微信快捷支付' } as const
  const yue = { value: 'yue', name: isIos() ? '学币支付' : '余额支付', icon: 'yuezhifu', title: `可用余额:${orderInfoVo.userBalance}` } as const
  const alipay = { value: 'alipay', name: '支付宝支付', icon: 'zhifubao', title: '支付宝快捷支付' } as const
  if (isIos()) return [yue]
  const all: [PayItem, string | number][] = [[weixin, payWeixinOpen], [yue, yuePayStatus], [alipay, aliPayStatus]]
  return all.filter(([, setting]) => isOn(setting)).map(([item]) => item)
}
