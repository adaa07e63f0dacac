import { inject, provide, reactive, type InjectionKey } from 'vue'

/**
 * How bright the phone's screen is and how loud it plays, from 0 to 1. A browser can set neither for the whole phone: the films of
 * a player lie under a shade of its own, and play at its volume.
 */
export interface Levels {
  brightness: number
  volume: number
}

const LEVELS: InjectionKey<Levels> = Symbol('levels')

const full = (): Levels => reactive({ brightness: 1, volume: 1 })

/** For a player in which they can be set: they hold for its own films, and end with it. */
export const provideLevels = (): void => provide(LEVELS, full())

export const useLevels = (): Levels => inject(LEVELS, full, true)

/** On an iPhone only its keys change the volume. */
export function hasVolume(): boolean {
  const video = document.createElement('video')
  video.volume = 0.5
  return video.volume === 0.5
}
