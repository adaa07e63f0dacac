/** A number that seems to come by chance, but is the same for an id at every call. */
export function spread(id: number, from: number, to: number): number {
  const mixed = Math.imul((id % 4_294_967_291) ^ 0x9e3779b9, 0x85ebca6b) >>> 0
  return from + (((mixed ^ (mixed >>> 13)) >>> 0) % (to - from + 1))
}
