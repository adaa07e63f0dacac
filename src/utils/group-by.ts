/** The items under the headings that they carry, both in the order in which they come. */
export function groupBy<Item>(items: Item[], heading: (item: Item) => string | undefined): { name: string; childList: Item[] }[] {
  const groups = new Map<string, Item[]>()
  for (const item of items) {
    const name = heading(item) ?? ''
    const group = groups.get(name)
    if (group) group.push(item)
    else groups.set(name, [item])
  }
  return Array.from(groups, ([name, childList]) => ({ name, childList }))
}
