import { computed, shallowRef, type ComputedRef } from 'vue'
import { storage } from '@/runtime'

interface Field<Value> {
  initial: Value
  /** Kept on the phone under the field's own name, and read back at the next start. */
  kept: boolean
}

/** A field that starts afresh with every run of the app. */
export const field = <Value>(initial: Value): Field<Value> => ({ initial, kept: false })

/** A field that survives a restart. A stored "" or null counts as never stored, and so does a false or 0 where it isn't a choice. */
export const kept = <Value>(initial: Value): Field<Value> => ({ initial, kept: true })

type Fields<Table> = { [Name in keyof Table]: Table[Name] extends Field<infer Value> ? ComputedRef<Value> : never }
type Setters<Table> = {
  [Name in keyof Table & string as `set${Capitalize<Name>}`]: Table[Name] extends Field<infer Value> ? (value: Value) => void : never
}

interface Rereading {
  /** Takes over what another tab has stored meanwhile. */
  reread(): void
}

function readKept(name: string, initial: unknown): unknown {
  const stored = storage.get(name)
  const isThere = stored === false || stored === 0 ? typeof stored === typeof initial : Boolean(stored)
  return isThere ? stored : initial
}

/**
 * From one table: the fields to read, a setter for each, and the copy on the phone, written in the same step. Where a store's own
 * setter does more, it alone leaves the store. `formerStays`: a phone without room for a value keeps the former copy.
 */
export function useFields<Table extends Record<string, Field<unknown>>>(table: Table, formerStays?: boolean): Fields<Table> & Setters<Table> & Rereading {
  const store: Record<string, unknown> = {}
  const rereads: (() => void)[] = []
  for (const [name, { initial, kept: isKept }] of Object.entries(table) as [string, Field<unknown>][]) {
    const state = shallowRef(isKept ? readKept(name, initial) : initial)
    if (isKept)
      rereads.push(() => {
        if (JSON.stringify(storage.get(name)) !== JSON.stringify(state.value)) state.value = readKept(name, initial)
      })
    store[name] = computed(() => state.value)
    store[`set${name[0]!.toUpperCase()}${name.slice(1)}`] = (value: unknown): void => {
      state.value = value
      if (isKept) storage.set(name, value, formerStays)
    }
  }
  store.reread = () => rereads.forEach((reread) => reread())
  return store as Fields<Table> & Setters<Table> & Rereading
}
