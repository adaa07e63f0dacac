function decode(text: string): string {
  try {
    return decodeURI(text)
  } catch {
    return text
  }
}

/** What a page was opened with, as the app reads it from the clipboard at its first start; empty when that was nothing. */
export function launchData(query = location.search.slice(1)): string {
  if (!query) return ''
  const members = new Map<string, string | null>()
  for (const pair of query.split('&')) {
    const [name = '', value] = pair.split('=')
    members.set(name, value ? decode(value) : null)
  }
  // A record would put names that are numbers first.
  return `{${Array.from(members, (member) => member.map((text) => JSON.stringify(text)).join(':')).join(',')}}`
}

/** A browser may refuse, and over plain http there is no clipboard at all: what follows goes on without it. */
export async function copyLaunchData(): Promise<void> {
  const text = launchData()
  if (text) await navigator.clipboard?.writeText(text).catch(() => undefined)
}
