import { storage, tabStorage } from '@/runtime'
import type { Id } from '@/utils/ids'

/**
 * Leaves a text for the page that opens next. It lies on the phone under its name, for whoever reads that. This tab keeps it
 * beside what it is about: a reload finds it there, whatever else has been handed over since, here or in another tab.
 */
export function handOver(name: string, about: Id | undefined, text: string): void {
  storage.set(name, text)
  tabStorage.set(`${name}:${about}`, text)
}

export const handedOver = (name: string, about: Id | undefined): string => tabStorage.get(`${name}:${about}`) || storage.get<string>(name)
