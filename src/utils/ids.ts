export type Id = number | string

/** Ids arrive as numbers or as their digits; a missing id equals only another missing one. */
export function sameId(one: Id | null | undefined, other: Id | null | undefined): boolean {
  return String(one ?? '') === String(other ?? '')
}

/** One text for all that something is about, the same for ids that come as numbers and as their digits. */
export const keyOf = (...parts: unknown[]): string => JSON.stringify(parts, (_, part) => (typeof part === 'number' ? String(part) : part))
