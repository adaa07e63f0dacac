import { onScopeDispose, readonly, ref, type Ref } from 'vue'

/** How much of the window's foot the phone's keyboard covers, in px. What is fixed there lies beneath it otherwise. */
export function useKeyboard(): Readonly<Ref<number>> {
  const covered = ref(0)
  const seen = window.visualViewport

  function measure(): void {
    // Who has zoomed in sees less of the window without any keyboard.
    if (!seen || seen.scale > 1.01) return void (covered.value = 0)
    covered.value = Math.max(0, Math.round(document.documentElement.clientHeight - seen.offsetTop - seen.height))
  }

  for (const event of ['resize', 'scroll']) seen?.addEventListener(event, measure)
  onScopeDispose(() => {
    for (const event of ['resize', 'scroll']) seen?.removeEventListener(event, measure)
  })
  return readonly(covered)
}
