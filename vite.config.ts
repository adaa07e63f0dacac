import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { glyphStyles } from './src/styles/glyphs-plugin.ts'

const path = (name: string): string => fileURLToPath(new URL(name, import.meta.url))

/** Layout units: 750 to the window's width. The root font size in the global styles is the other half of the rule. */
const layoutUnits = {
  postcssPlugin: 'layout-units',
  Declaration(declaration: { value: string }) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/(-?\d*\.?\d+)rpx\b/g, (_, units: string) =>
      Number(units) === 750 ? '100vw' : `${Number(units) / 100}rem`,
    )
  },
}

/** The demo school answers beside the app, and is read anew after each change. */
function demoSchool(): Plugin {
  return {
    name: 'demo-school',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const school = server.ssrLoadModule('/demo/development.ts')
        school.then(({ answerInDevelopment }) => answerInDevelopment(request, response, next)).catch(next)
      })
    },
  }
}

interface Modules {
  getModuleInfo(id: string): { importers: string[]; dynamicImporters: string[] } | null
}

/** The areas whose pages, or other parts fetched when needed, use a module: "exam" for what lies in src/packages/exam. */
function areasUsing(id: string, modules: Modules): string[] {
  const areas = new Set<string>()
  const users = new Set([id])
  for (const user of users) {
    const { importers, dynamicImporters } = modules.getModuleInfo(user)!
    if (dynamicImporters.length) areas.add(/src\/(?:packages\/)?(\w+)/.exec(user)?.[1] ?? '')
    for (const importer of importers) users.add(importer)
  }
  return [...areas]
}

/**
 * On a bus a request costs more than its bytes, so what comes together lies together: the first screen, each page, and what
 * several of them use. What only one area's pages use leaves the shared file once it is worth one of its own.
 */
const files = [
  { name: 'app', tags: ['$initial' as const], priority: 2 },
  {
    debugName: 'area',
    name: (id: string, modules: Modules) => {
      const [area, other] = areasUsing(id, modules)
      return other ? null : area
    },
    minShareCount: 2,
    minSize: 60_000,
    includeDependenciesRecursively: false,
    priority: 1,
  },
  { name: 'shared', minShareCount: 2 },
]

export default defineConfig({
  base: '/mobile/',
  resolve: { alias: { '@': path('src') } },
  plugins: [vue(), glyphStyles(), demoSchool()],
  css: { postcss: { plugins: [layoutUnits] } },
  build: {
    outDir: 'dist/app',
    target: 'es2022',
    reportCompressedSize: false,
    rolldownOptions: { output: { codeSplitting: { groups: files } } },
  },
})
