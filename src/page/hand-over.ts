import { tabStorage } from '@/runtime'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

const keyOf = (name: string, about: Id | undefined): string => `${name}:${about}`

/** As what something is about: for nobody who signs in after this member. */
export const forMember = (about: Id | undefined): string => `${useSession().studentId}:${about}`

/**
 * Leaves a text, or a record, for the page that opens next; an empty text takes it back. This tab alone keeps it, beside what it is
 * about: a reload finds it there, whatever else has been handed over since.
 */
export const handOver = (name: string, about: Id | undefined, what: string | object): void =>
  tabStorage.set(keyOf(name, about), typeof what === 'string' ? what : JSON.stringify(what))

export const handedOver = (name: string, about: Id | undefined): string => tabStorage.get(keyOf(name, about))
