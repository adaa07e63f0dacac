import { readdirSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { common } from '../build/common.ts'
import { inlineScript } from '../build/inline-script.ts'
import { glyphStyles } from '../src/styles/glyphs-plugin.ts'

const PAGES = 'hybrid/html'
const files = readdirSync(PAGES, { recursive: true, encoding: 'utf8' })

/** The web pages beside the app. They are put into its folder, so the app has to be built first. */
export default defineConfig({
  ...common,
  plugins: [vue(), glyphStyles(), inlineScript('hybrid/missing-files.ts', common)],
  build: {
    outDir: 'dist/app',
    emptyOutDir: false,
    target: 'es2022',
    modulePreload: { polyfill: false },
    reportCompressedSize: false,
    rolldownOptions: {
      input: files.filter((file) => file.endsWith('.html')).map((file) => `${PAGES}/${file}`),
      // Who goes from page to page fetches it once.
      output: { codeSplitting: { groups: [{ name: 'vue', test: /node_modules\/@?vue/ }] } },
    },
  },
})
