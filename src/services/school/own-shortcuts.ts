import { computed, shallowRef } from 'vue'
import { useLearner } from '@/store/learner'
import type { IconItem } from '@/store/records'

/** Changed, and not confirmed. */
const changed = shallowRef<IconItem[]>()

/** Those of the home page. A change shows there at once, and is gone with the app's next start unless it is kept. */
export const ownShortcuts = computed<IconItem[]>({
  get: () => changed.value ?? useLearner().iconList,
  set: (shortcuts) => (changed.value = shortcuts),
})

export const keepShortcuts = (): void => useLearner().setIconList(ownShortcuts.value)
