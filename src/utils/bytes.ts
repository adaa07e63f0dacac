const KIB = 1024
const MIB = KIB * KIB

/** In whole units, cut off: 512K, 3M. */
export function sizeText(bytes: number): string {
  if (bytes < KIB) return `${bytes}B`
  return bytes < MIB ? `${Math.floor(bytes / KIB)}K` : wholeMebibytes(bytes)
}

export const wholeMebibytes = (bytes: number): string => `${Math.floor(bytes / MIB)}M`

/** Of the bytes of one second. */
export const speedText = (bytes: number): string => (bytes < MIB ? `${Math.floor(bytes / KIB)}K/S` : `${Math.floor(bytes / MIB)}M/S`)
