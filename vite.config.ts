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
  getModuleInfo(id: string): { importers: string[]; isEntry: boolean } | null
}

const firstScreen = new Map<string, boolean>()

/**
 * Whether a module is part of the first screen: of the app itself, and with it of the home tab. These go into one file,
 * since on a bus a request costs more than its bytes; every other page is a chunk of its own.
 */
function isFirstScreen(id: string, modules: Modules): boolean {
  const known = firstScreen.get(id)
  if (known !== undefined) return known
  firstScreen.set(id, false)
  const info = modules.getModuleInfo(id)
  const isPart = Boolean(info?.isEntry || info?.importers.some((importer) => isFirstScreen(importer, modules)))
  firstScreen.set(id, isPart)
  return isPart
}

export default defineConfig({
  base: '/mobile/',
  resolve: { alias: { '@': path('src') } },
  plugins: [vue(), glyphStyles(), demoSchool()],
  css: { postcss: { plugins: [layoutUnits] } },
  build: {
    outDir: 'dist/app',
    target: 'es2022',
    reportCompressedSize: false,
    rolldownOptions: {
      output: {
        codeSplitting: { groups: [{ debugName: 'app', name: (id, modules) => (isFirstScreen(id, modules) ? 'app' : null) }] },
      },
    },
  },
})
