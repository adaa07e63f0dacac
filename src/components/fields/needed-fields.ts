import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'

/** Of a field: what is said while it is empty. */
type Missing = () => string | undefined

const NEEDED: InjectionKey<Set<Missing>> = Symbol('needed fields')

/** For the form: says what is missing first, in the order in which the fields stand there. */
export function collectNeeded(): Missing {
  const fields = new Set<Missing>()
  provide(NEEDED, fields)
  return () => Array.from(fields, (missing) => missing()).find(Boolean)
}

export function tellForm(missing: Missing): void {
  const fields = inject(NEEDED, undefined)
  fields?.add(missing)
  onScopeDispose(() => fields?.delete(missing))
}
