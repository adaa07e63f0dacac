interface Modules {
  getModuleInfo(id: string): { importers: string[]; dynamicImporters: string[] } | null
}

const HOME_LAYOUT = /\/home\/home\d\/Home\d\.vue$/

/** The pages, and other parts that are fetched when needed, that a module belongs to. Pages for journeys don't count. */
function partsUsing(id: string, modules: Modules): string[] {
  const users = new Set([id])
  for (const user of users) for (const importer of modules.getModuleInfo(user)!.importers) users.add(importer)
  return [...users].filter((user) => modules.getModuleInfo(user)!.dynamicImporters.length && !user.includes('/tests/'))
}

/** "exam" for a page in src/packages/exam. The logins lie among the shop's pages, but who signs in needs no shop. */
const areaOf = (part: string): string | undefined => (part.includes('login') ? 'login' : /src\/(?:packages\/)?(\w+)/.exec(part)?.[1])

/**
 * How the app lies in files. On a bus a request costs more than its bytes, so what comes together lies together: the first
 * screen, each page, and what several parts use. What only one area's pages use leaves the shared file once it is worth one
 * of its own.
 */
const groups = [
  { name: 'app', tags: ['$initial' as const], priority: 2 },
  {
    debugName: 'area',
    name: (id: string, modules: Modules) => {
      const [area, other] = new Set(partsUsing(id, modules).map(areaOf))
      return other ? null : area || null
    },
    minShareCount: 2,
    /** In bytes of source. */
    minSize: 60_000,
    includeDependenciesRecursively: false,
    priority: 1,
  },
  {
    debugName: 'shared',
    name: (id: string, modules: Modules) => {
      const parts = partsUsing(id, modules)
      // A school that begins with one of these doesn't wait for the large shared file.
      const layouts = parts.filter((part) => HOME_LAYOUT.test(part))
      if (layouts.length) return layouts.length === parts.length && layouts[1] ? 'layouts' : null
      const [part, other] = parts
      // Every page but the first comes through the map of pages.
      return other || part?.endsWith('/page-files.ts') ? 'shared' : null
    },
  },
]

export const files = {
  // Importing one of our modules does nothing by itself. So the first screen takes from `@/runtime` only what it uses.
  treeshake: { moduleSideEffects: [{ test: /\/src\/[^?]*\.ts$/, sideEffects: false }] },
  output: { codeSplitting: { groups } },
}
