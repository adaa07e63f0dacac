import { ref, watch, type Ref } from 'vue'
import { tabStorage } from '@/runtime'
import { useSession } from '@/store/session'
import { onOtherMember } from './other-member'

interface Draft {
  text: Ref<string>
  /** It has been sent, so only the open page still shows it. */
  forget(): void
}

/** A half-written text. It waits for its member, also when its page is left or loaded anew. */
export function keptDraft(about: string): Draft {
  const session = useSession()
  const key = (): string => `draft:${session.uid}:${about}`
  const text = ref(tabStorage.get(key()))
  watch(text, (next) => tabStorage.set(key(), next), { flush: 'sync' })
  onOtherMember(() => (text.value = tabStorage.get(key())))
  return { text, forget: () => tabStorage.set(key(), '') }
}
