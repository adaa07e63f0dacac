import { events } from '@/runtime'
import { getNetSpeed } from '@/runtime/net-speed'

/** In KB/s. */
export const netSpeedText = (speed: number): string => (speed > 1024 ? `${(speed / 1024).toFixed(2)}MB/s` : `${speed}KB/s`)

/** Whoever asks by the one event hears by the other how fast the line is. Returns the way to end that. */
export const relayNetSpeed = (): (() => void) =>
  events.on('androidGetNetSpeed', () => {
    const speed = getNetSpeed()
    if (speed !== undefined) events.emit('onNetSpeed', netSpeedText(speed))
  })
