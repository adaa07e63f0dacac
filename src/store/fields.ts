import { customRef, shallowRef, type Ref } from 'vue'
import { storage } from '@/runtime'

interface Field<Value> {
  initial: Value
  /** Kept on the phone under the field's own name, and read back at the next start. */
  kept: boolean
}

/** A field that starts afresh with every run of the app. */
export const field = <Value>(initial: Value): Field<Value> => ({ initial, kept: false })

/** A field that survives a restart. A stored "", false, 0 or null counts as never stored. */
export const kept = <Value>(initial: Value): Field<Value> => ({ initial, kept: true })

type Fields<Table> = { [Name in keyof Table]: Table[Name] extends Field<infer Value> ? Ref<Value, Value> : never }
type Setters<Table> = {
  [Name in keyof Table & string as `set${Capitalize<Name>}`]: Table[Name] extends Field<infer Value> ? (value: Value) => void : never
}

interface Rereading {
  /** Takes over what another tab has stored meanwhile. */
  reread(): void
}

/**
 * From one table: the state, a setter for each field, and the copy on the phone, written in the same step. `formerStays`: a phone
 * without room for it keeps the former copy.
 */
export function useFields<Table extends Record<string, Field<unknown>>>(
  table: Table,
  formerStays?: boolean,
): Fields<Table> & Setters<Table> & Rereading {
  const store: Record<string, unknown> = {}
  const rereads: (() => void)[] = []
  for (const [name, { initial, kept: isKept }] of Object.entries(table) as [string, Field<unknown>][]) {
    const read = (): unknown => (isKept && storage.get(name)) || initial
    const state = shallowRef(read())
    if (isKept) rereads.push(() => (state.value = read()))
    const set = (value: unknown): void => {
      state.value = value
      if (isKept) storage.set(name, value, formerStays)
    }
    // Assigning does what the setter does.
    store[name] = customRef(() => ({ get: () => state.value, set }))
    store[`set${name[0]!.toUpperCase()}${name.slice(1)}`] = set
  }
  store.reread = () => rereads.forEach((reread) => reread())
  return store as Fields<Table> & Setters<Table> & Rereading
}
