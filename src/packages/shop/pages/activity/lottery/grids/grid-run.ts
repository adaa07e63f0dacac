export interface DrawParam {
  startIndex: number
  /** Rounds before the last one. */
  totalCount: number
  winingIndex: number
  /** Of a step, in ms. */
  speed: number
}

const PLACES = 8
/** The last steps take longer and longer. */
const SLOWER = 6

/** The places that light up one after the other, clockwise, and for how long each does. */
export function runOf({ startIndex, totalCount, winingIndex, speed }: DrawParam): { place: number; ms: number }[] {
  const steps = totalCount * PLACES + ((winingIndex - startIndex + PLACES) % PLACES)
  return Array.from({ length: steps + 1 }, (_, step) => ({
    place: (startIndex + step) % PLACES,
    ms: speed * Math.max(1, SLOWER + 1 - (steps - step)) ** 0.8,
  }))
}
