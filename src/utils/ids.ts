export type Id = number | string

/** Ids arrive as numbers or as their digits; a missing id equals only another missing one. */
export function sameId(one: Id | null | undefined, other: Id | null | undefined): boolean {
  return String(one ?? '') === String(other ?? '')
}
