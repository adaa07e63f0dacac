import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { common } from './build/common.ts'
import { files } from './build/files.ts'
import { inlineScript } from './build/inline-script.ts'
import { serviceWorker } from './build/service-worker.ts'
import { glyphStyles } from './src/styles/glyphs-plugin.ts'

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

export default defineConfig({
  ...common,
  plugins: [vue(), glyphStyles(), demoSchool(), inlineScript('src/ahead.ts', common), serviceWorker(common)],
  build: {
    outDir: 'dist/app',
    target: 'es2022',
    // A browser without that way to fetch ahead has another.
    modulePreload: { polyfill: false },
    reportCompressedSize: false,
    rolldownOptions: files,
  },
})
