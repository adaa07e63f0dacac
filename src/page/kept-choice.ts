import { shallowRef, watch, type ShallowRef } from 'vue'
import { tabStorage, usePage } from '@/runtime'

/** What is chosen on a page. It outlives a reload, and the way back to the page after one; opened anew the page begins anew. */
export function keptChoice<Choice>(name: string, initial: Choice): ShallowRef<Choice> {
  const page = usePage()
  const key = `${name}:${page.address}`
  const kept = page.wasOpen && tabStorage.get(key)
  const choice = shallowRef(kept ? (JSON.parse(kept) as { choice: Choice }).choice : initial) as ShallowRef<Choice>
  watch(choice, (next) => tabStorage.set(key, JSON.stringify({ choice: next })), { immediate: true })
  return choice
}
