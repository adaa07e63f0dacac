import { ref, watch, type Ref } from 'vue'
import { tabStorage } from '@/runtime'
import { useSession } from '@/store/session'

interface Draft {
  text: Ref<string>
  /** It has been sent, so only the open page still shows it. */
  forget(): void
}

/** A half-written text. It waits for its member, also when its page is left or loaded anew. */
export function keptDraft(about: string): Draft {
  const session = useSession()
  const key = (): string => `draft:${session.studentId}:${about}`
  const text = ref(tabStorage.get(key()))
  watch(text, (next) => tabStorage.set(key(), next), { flush: 'sync' })
  watch(key, () => (text.value = tabStorage.get(key())), { flush: 'sync' })
  return { text, forget: () => tabStorage.set(key(), '') }
}
