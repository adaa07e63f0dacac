import { begunBy } from '@/calls'
import { modal, navigation, type Page, type PageAddress, type QueryInput } from '@/runtime'
import { pause } from '@/utils/time'

/** What something is ordered or paid on: the page, or a popup over it that is closed before that. */
export type PayPlace = Pick<Page, 'isFront'>

/** What is being ordered or paid, each by where it began. */
const payments = new Set<{ page: PayPlace }>()

/** Nothing speaks of other orders until this is done, or its page is left. */
export async function duringPayment<Result>(page: PayPlace, work: () => Promise<Result>): Promise<Result> {
  const own = { page }
  payments.add(own)
  return work().finally(() => payments.delete(own))
}

const isPaying = (): boolean => [...payments].some(({ page }) => page.isFront())

interface Reminder {
  content: string
  confirmText: string
  to: PageAddress
  query?: QueryInput
  /** Nothing is left to say. */
  isDone?: () => boolean | Promise<boolean>
}

/**
 * Of an order that needs looking after, said to its member wherever they are, once nothing is being paid there: over a wallet it
 * would seem to speak of what that asks for.
 */
export function remindMember({ content, confirmText, to, query, isDone = () => false }: Reminder): void {
  const isTheirs = begunBy()
  void (async () => {
    do {
      while (isPaying()) await pause(300)
      if (!isTheirs() || (await isDone())) return
    } while (isPaying())
    if (isTheirs() && (await modal({ content, confirmText, cancelText: '稍后再看' }))) await navigation.open(to, query)
  })()
}
