import { storage, tabStorage } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

const keyOf = (name: string, about: Id | undefined): string => `${name}:${about}`

/** As what something is about: for nobody who signs in after this member. */
export const forMember = (about: Id | undefined): string => `${useSession().studentId}:${about}`

/** Leaves a text for the page that opens next, in this tab alone; an empty one takes it back. */
export const handHere = (name: string, about: Id | undefined, text: string): void => tabStorage.set(keyOf(name, about), text)

/** Nothing that another tab has opened. */
export const handedHere = (name: string, about: Id | undefined): string => tabStorage.get(keyOf(name, about))

/**
 * Leaves a text, or a record, for the page that opens next. It lies on the phone under its name, for whoever reads that. This tab
 * keeps it beside what it is about: a reload finds it there, whatever else has been handed over since, here or in another tab.
 */
export function handOver(name: string, about: Id | undefined, what: string | object): void {
  storage.set(name, what)
  handHere(name, about, typeof what === 'string' ? what : JSON.stringify(what))
}

export const handedOver = (name: string, about: Id | undefined): string => handedHere(name, about) || storage.get<string>(name)
