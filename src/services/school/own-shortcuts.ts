import { computed, shallowRef } from 'vue'
import { config } from '@/config'
import { useLearner } from '@/store/learner'
import type { IconItem } from '@/store/records'
import { shortcuts } from './shortcuts'

/** So many fit on the home page. */
export const MOST_SHORTCUTS = 9

export const allShortcuts = Object.entries(shortcuts).map(([label, shortcut]): IconItem => ({
  label,
  icon: `${config.imageUrl}/home/${shortcut!.picture}.svg`,
}))

/** Changed, and not confirmed. */
const changed = shallowRef<IconItem[]>()

/** Those of the home page. A change shows there at once, and is gone with the app's next start unless it is kept. */
export const ownShortcuts = computed<IconItem[]>({
  get: () => changed.value ?? useLearner().iconList ?? allShortcuts.slice(0, MOST_SHORTCUTS),
  set: (chosen) => (changed.value = chosen),
})

export const keepShortcuts = (): void => useLearner().setIconList(ownShortcuts.value)
