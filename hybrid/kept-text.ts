import { ref, watch, type Ref } from 'vue'
import { tabStorage } from '@/runtime/storage'

/** What is typed into a field. The browser may put the page away while its SMS is read. */
export function keptText(name: string): Ref<string> {
  const key = `typed:${location.pathname}:${name}`
  const text = ref(tabStorage.get(key))
  watch(text, (next) => tabStorage.set(key, next))
  return text
}
