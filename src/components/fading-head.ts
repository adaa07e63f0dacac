import { computed, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { usePage } from '@/runtime'

interface Options {
  /** How much of the head is there, up to 1, when the page has scrolled so many px. */
  shown?: (scrolled: number) => number | boolean
  /** The colour of the way back as long as the picture stands behind it. */
  onPicture?: MaybeRefOrGetter<string>
  /** So much of the head is too light for that colour. */
  darkFrom?: number
}

/** For the `v-bind` of a `<navigation-bar>` that lies over the picture a page begins with, and comes as that scrolls away. */
export function useFadingHead({ shown = (scrolled) => scrolled / 100, onPicture = 'var(--color-on-main)', darkFrom = 0.5 }: Options = {}) {
  const scrolled = ref(0)
  usePage().onScroll((top) => (scrolled.value = top))
  return computed(() => {
    const opacity = Math.min(1, Number(shown(scrolled.value)))
    return {
      isFill: false,
      navigationColor: 'transparent',
      backColor: opacity > darkFrom ? undefined : toValue(onPicture),
      bgOpacity: opacity,
      textOpacity: opacity,
    }
  })
}
