import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { files } from './build/files.ts'
import { firstCalls } from './build/first-calls.ts'
import { serviceWorker } from './build/service-worker.ts'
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

const common = { base: '/mobile/', resolve: { alias: { '@': path('src') } } }

export default defineConfig({
  ...common,
  plugins: [vue(), glyphStyles(), demoSchool(), firstCalls(common), serviceWorker(common)],
  css: { postcss: { plugins: [layoutUnits] } },
  build: {
    outDir: 'dist/app',
    target: 'es2022',
    reportCompressedSize: false,
    rolldownOptions: files,
  },
})
