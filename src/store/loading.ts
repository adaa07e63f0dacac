import { onScopeDispose, shallowReactive } from 'vue'
import { navigation } from '@/runtime'
import { useScreen } from './screen'

/** Opened pages that have shown nothing yet: a cover lies over each until its first answer. */
const covered = shallowReactive(new Set<number>())
/** Opened pages whose first load hasn't worked yet. */
const blank = shallowReactive(new Set<number>())
/** How many calls each opened page shows that it waits for. */
const calls = shallowReactive(new Map<number, number>())

const front = (): number => navigation.top()?.id ?? 0

export const isCovered = (page: number): boolean => covered.has(page)
export const isLoading = (page: number): boolean => calls.has(page)

/** Only such a page gives way to the network-failure panel: what another one shows stays to be read. */
export const isBlank = (page = front()): boolean => blank.has(page)

export function coverFirstLoad(page: number): void {
  covered.add(page)
  blank.add(page)
  onScopeDispose(() => hideLoadingCustom(page), true)
}

/** The page has something to show, if only that nothing came. */
export function hideLoadingCustom(page = front()): void {
  covered.delete(page)
  if (!useScreen().timeoutShow) blank.delete(page)
}

/** The page in front shows that it waits, until the function that this returns is called. */
export function showLoadingCustom(): () => void {
  const page = front()
  calls.set(page, (calls.get(page) ?? 0) + 1)
  return () => {
    hideLoadingCustom(page)
    const others = (calls.get(page) ?? 1) - 1
    if (others) calls.set(page, others)
    else calls.delete(page)
  }
}
