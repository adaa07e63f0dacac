import { isRefused, refusalText, type ShopCall } from '@/calls'
import { toast, usePage } from '@/runtime'

/**
 * The call for the record that a page is about. Where the shop refuses it there is nothing to see: the page closes and says
 * why, unless it has another way to `leave`. A lost answer can be asked for again.
 */
export function orLeave<Data>(call: ShopCall<Data>, leave?: (refusal: unknown) => Promise<boolean>): ShopCall<Data> {
  const page = usePage()
  const close = (refusal: unknown): Promise<boolean> => {
    if (page.isFront()) void toast(refusalText(refusal))
    return page.back()
  }
  return (params, flags) =>
    call(params, flags).catch(async (refusal: unknown) => {
      if (!isRefused(refusal) || !(await (leave ?? close)(refusal))) throw refusal
      // On its way out the page doesn't offer another try.
      return new Promise<never>(() => undefined)
    })
}
