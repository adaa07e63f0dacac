interface Point {
  x: number
  y: number
}

export interface Swipe {
  isSideways: boolean
  /** How far it has gone, to the right or down. */
  way: number
}

/** In px. A finger that lies still moves as much. */
const STILL = 5

/** What a finger means that has begun there; nothing as long as it may still be a tap. It keeps its first direction. */
export function followFinger(start: Point): (now: Point) => Swipe | undefined {
  let isSideways: boolean | undefined
  let way = 0
  return (now) => {
    const right = now.x - start.x
    const down = now.y - start.y
    if (Math.max(Math.abs(right), Math.abs(down)) > STILL) isSideways ??= Math.abs(right) > Math.abs(down)
    if (isSideways === undefined) return undefined
    // Where it strays, what it has meant stays.
    if (isSideways ? Math.abs(right) > Math.abs(down) : Math.abs(down) > Math.abs(right)) way = isSideways ? right : down
    return { isSideways, way }
  }
}

const within = (value: number, most: number): number => Math.min(Math.max(value, 0), most)

/** The second that a swipe leads to: across the whole picture goes the whole film. */
export const secondAfter = (way: number, width: number, { currentTime, duration }: { currentTime: number; duration: number }): number =>
  within(currentTime + Math.sign(way) * Math.floor((Math.abs(way) / width) * duration), duration)

/** Brightness or volume, from 0 to 1: it grows upwards. */
export const levelAfter = (way: number, height: number, level: number): number => within(level - way / height, 1)
