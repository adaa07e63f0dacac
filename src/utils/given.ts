const MISSING = ['', 'null', 'undefined']

/** What a page's query really holds: some openers write down what they don't have. */
export const givenIn = <Query extends object>(query: Partial<Query>): Partial<Query> =>
  Object.fromEntries(Object.entries(query).filter(([, value]) => !MISSING.includes(value as string))) as Partial<Query>

/** Without the fields that have no value. */
export const filled = <Whole extends object>(whole?: Whole | null): Partial<Whole> =>
  Object.fromEntries(Object.entries(whole ?? {}).filter(([, value]) => value !== null && value !== undefined)) as Partial<Whole>
