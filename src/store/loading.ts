import { shallowReactive } from 'vue'
import { navigation } from '@/runtime'

/** Opened pages that have shown nothing yet: a cover lies over each until its first answer. */
const covered = shallowReactive(new Set<number>())
/** How many calls each opened page shows that it waits for. */
const calls = shallowReactive(new Map<number, number>())

const front = (): number => navigation.top()?.id ?? 0

export const isCovered = (page: number): boolean => covered.has(page)
export const isLoading = (page: number): boolean => calls.has(page)

export const coverFirstLoad = (page: number): void => void covered.add(page)

/** The page has something to show. */
export const hideLoadingCustom = (page = front()): void => void covered.delete(page)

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
