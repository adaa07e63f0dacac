/** What a text says; undefined for one that can't be read. */
export function readJson<Data>(text: string | null | undefined): Data | undefined {
  try {
    return JSON.parse(text ?? '') as Data
  } catch {
    return undefined
  }
}
