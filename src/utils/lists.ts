/** What a text lists between commas, which may have blanks beside them. */
export const listedIn = (text?: string | number | null): string[] =>
  String(text ?? '')
    .split(',')
    .map((one) => one.trim())
    .filter(Boolean)

/** Each item once, by its key, in its order: the first one stays. */
export function uniqueBy<Item>(items: Item[], key: (item: Item) => unknown): Item[] {
  const seen = new Set<string>()
  return items.filter((item) => {
    const own = String(key(item))
    return !seen.has(own) && seen.add(own)
  })
}
