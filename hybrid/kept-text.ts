import { ref, watch, type Ref } from 'vue'
import { tabStorage } from '@/runtime/storage'

const PAGE = `typed:${location.pathname}:`

/** What is typed into a field. The browser may put the page away while its SMS is read. */
export function keptText(name: string): Ref<string> {
  const key = PAGE + name
  const text = ref(tabStorage.get(key))
  watch(text, (next) => tabStorage.set(key, next))
  return text
}

/** Who has typed it is done: the next one on that phone finds nothing of theirs. */
export const forgetTyped = (): void => tabStorage.clear((key) => !key.startsWith(PAGE))
