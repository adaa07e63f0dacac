import { shallowRef, watch } from 'vue'
import { events, navigation, tabStorage, usePage, type Page } from '@/runtime'

const keyOf = (event: string, path = ''): string => `${event}:${path}`

/**
 * Ends a page that is there to choose something. All open pages hear of the choice, as that event; the one that has led there
 * also when it opens anew, since the phone has put the app away meanwhile.
 */
export function giveBack(page: Pick<Page, 'back'>, event: string, choice: unknown): Promise<boolean> {
  tabStorage.set(keyOf(event, navigation.beneath()), JSON.stringify(choice))
  events.emit(event, choice)
  return page.back()
}

/** Takes what is chosen on such a page. `isOwn`: only when this page has led there. */
export function onGivenBack<Choice>(event: string, take: (choice: Choice) => void, { isOwn = false } = {}): void {
  const page = usePage()
  const key = keyOf(event, page.address.split('?')[0])
  const left = tabStorage.get(key)
  page.on<Choice>(event, (choice) => {
    tabStorage.set(key, '')
    if (!isOwn || navigation.pages().at(-2)?.id === page.id) take(choice)
  })
  if (!left) return
  tabStorage.set(key, '')
  take(JSON.parse(left) as Choice)
}

/** The same where the learner goes on from there: the page that has led to the other one hears of it once it shows again. */
export function onGoingOn<Choice>(event: string, goOn: (choice: Choice) => unknown): void {
  const page = usePage()
  const next = shallowRef<{ choice: Choice }>()
  onGivenBack<Choice>(event, (choice) => (next.value = { choice }), { isOwn: true })
  watch(
    () => page.isShown() && next.value,
    (due) => {
      if (!due) return
      next.value = undefined
      void goOn(due.choice)
    },
    { immediate: true },
  )
}
