import { computed, onScopeDispose, reactive, shallowRef, toValue, type MaybeRefOrGetter, type Ref } from 'vue'
import { tabStorage, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { DRAFTS } from '@/store/traces'
import type { Id } from '@/utils/ids'
import { readJson } from '@/utils/json'

export interface Draft {
  text: Ref<string>
  /** It has been sent, and its page closes: until then that still shows it. */
  forget(): void
  /** It has been sent, and its page stays. */
  clear(): void
}

/** How often something has been written: a page may show what another one, left meanwhile, still adds to. */
const writings = shallowRef(0)

/** A half-written text. It waits for its member, also when its page is left or loaded anew; a guest's becomes theirs who signs in. */
export function keptDraft(about: string): Draft {
  const session = useSession()
  const keyOf = (memberId: Id): string => `${DRAFTS}${about}:${memberId}`
  const write = (text: string): void => tabStorage.set(keyOf(session.studentId), text)

  function read(): string {
    const own = tabStorage.get(keyOf(session.studentId))
    const left = session.studentId && tabStorage.get(keyOf(''))
    if (!left) return own
    tabStorage.set(keyOf(''), '')
    if (!own) write(left)
    return own || left
  }

  /** As its page was left, which may still be sending it. What is written after that, on another page, has not been sent. */
  let left: string | undefined
  onScopeDispose(() => (left = read()), true)

  const text = computed({
    get() {
      void writings.value
      return read()
    },
    set(next) {
      if (left === read()) left = next
      write(next)
      writings.value += 1
    },
  })
  const clear = (): void => void ((left ?? read()) === read() && (text.value = ''))
  return { text, clear, forget: () => (left === undefined ? write('') : clear()) }
}

/**
 * The same for a form of several fields. `start` is what it begins with, which may come later: only what has been changed is kept.
 * A field takes whole values: a list is replaced, not added to. `isSaving`: for what exists already. Who leaves the page without
 * saving it has given the changes up, and would take them for saved.
 */
export function keptForm<Fields extends object>(
  about: string,
  start: MaybeRefOrGetter<Fields>,
  { isSaving }: { isSaving?: () => boolean } = {},
): Omit<Draft, 'text'> & { form: Fields } {
  const { text, forget, clear } = keptDraft(about)
  if (isSaving) usePage().onUnload(() => isSaving() || (text.value = ''))
  const changes = computed(() => readJson<Partial<Fields>>(text.value) ?? {})
  const fieldOf = (name: keyof Fields) =>
    computed({
      get: () => ({ ...toValue(start), ...changes.value })[name],
      set: (value) => void (text.value = JSON.stringify({ ...changes.value, [name]: value })),
    })
  const fields = (Object.keys(toValue(start)) as (keyof Fields)[]).map((name) => [name, fieldOf(name)])
  return { form: reactive(Object.fromEntries(fields)) as Fields, forget, clear }
}
