import { computed, shallowRef, type Ref } from 'vue'
import { tabStorage } from '@/runtime'
import { useSession } from '@/store/session'

export interface Draft {
  text: Ref<string>
  /** It has been sent, so only the open page still shows it. */
  forget(): void
}

/** How often something has been written: a page may show what another one, left meanwhile, still adds to. */
const writings = shallowRef(0)

/** A half-written text. It waits for its member, also when its page is left or loaded anew. */
export function keptDraft(about: string): Draft {
  const session = useSession()
  const key = (): string => `draft:${session.studentId}:${about}`
  const text = computed({
    get() {
      void writings.value
      return tabStorage.get(key())
    },
    set(next) {
      tabStorage.set(key(), next)
      writings.value += 1
    },
  })
  return { text, forget: () => tabStorage.set(key(), '') }
}
