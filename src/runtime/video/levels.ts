import { reactive } from 'vue'

/**
 * How bright the phone's screen is and how loud it plays, from 0 to 1. A browser can set neither for the whole phone: each
 * video lies under a shade of its own, and plays at that volume.
 */
export const levels = reactive({ brightness: 1, volume: 1 })

/** On an iPhone only its keys change the volume. */
export function hasVolume(): boolean {
  const video = document.createElement('video')
  video.volume = 0.5
  return video.volume === 0.5
}
