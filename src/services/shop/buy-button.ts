import { toLogin } from '@/calls'
import { useAction, type Action } from '@/page'
import { useSession } from '@/store/session'
import type { ProductSelect, ProductSelection } from './sku-selection'

/** A button at the foot of a product's page and in the choice over it. Without an action it only says why there is none. */
export interface BuyButton {
  label: string
  action?: Action
}

/** What a button does that buys: its first press opens the choice of edition and quantity, the next one acts on what is chosen. */
export const useBuyAction = (selection: () => ProductSelection | undefined, act: (chosen: ProductSelect) => unknown): Action =>
  useAction(async () => {
    if (!useSession().isLogin) return void toLogin()
    const choice = selection()
    if (!choice?.press()) return
    const refusal = choice.refusal()
    if (refusal) throw refusal
    await act(choice.attr.productSelect)
  })
