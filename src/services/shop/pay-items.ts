import { hasWallets, isIos } from '@/runtime'
import type { Glyph } from '@/styles/glyphs'
import type { Amount } from '@/utils/money'
import type { PayChannel, PaySwitches, PayType } from './order'

/** A way to pay. */
export interface PayItem {
  value: PayType
  name: string
  icon: Glyph
  title: string
  /** The balance, where the title leaves it out. */
  number?: Amount
}

const weixin: PayItem = { value: 'weixin', name: '微信支付', icon: 'weixin2', title: '微信快捷支付' }
const alipay: PayItem = { value: 'alipay', name: '支付宝支付', icon: 'zhifubao', title: '支付宝快捷支付' }

/** As it is called where something is bought. */
export const balanceItem = (balance: string, name = isIos() ? '学币支付' : '余额支付'): PayItem => ({
  value: 'yue',
  name,
  icon: 'yuezhifu',
  title: `可用余额:${balance}`,
})

const isOn = (setting: string | number): boolean => Number.parseInt(String(setting)) === 1

/** Those that the shop takes; the balance only where it can pay at all. */
export function payItems({ payWeixinOpen, yuePayStatus, aliPayStatus }: PaySwitches, balance?: PayItem): PayItem[] {
  const all: [PayItem | undefined, string | number][] = [
    [weixin, payWeixinOpen],
    [balance, yuePayStatus],
    [alipay, aliPayStatus],
  ]
  return all.flatMap(([item, setting]) => (item && isOn(setting) ? item : []))
}

export function wechatChannel(): PayChannel {
  if (!hasWallets()) return 'weixinh5'
  return isIos() ? 'weixinAppIos' : 'weixinAppAndroid'
}

/** What goes with a way to pay. The balance leaves the channel as it was. */
export function channelOf<Former extends string>(payType: PayType | '', former: Former): PayChannel | Former {
  if (payType === 'alipay') return hasWallets() ? 'appAliPay' : 'weixinh5'
  return payType === 'weixin' ? wechatChannel() : former
}
