import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { brotliCompressSync, gzipSync } from 'node:zlib'
import { defineConfig, type Plugin } from 'vite'
import { common } from '../build/common.ts'

/** Lays a packed copy beside each text of the app and of the school's own files, for the server to choose from. */
function packFiles(): Plugin {
  return {
    name: 'pack-files',
    closeBundle() {
      for (const folder of ['static', 'films']) {
        rmSync(`dist/${folder}`, { recursive: true, force: true })
        cpSync(`demo/${folder}`, `dist/${folder}`, { recursive: true })
      }
      for (const folder of ['dist/app', 'dist/static']) {
        for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
          if (!/\.(js|css|html|svg|json)$/.test(name)) continue
          const path = join(folder, name)
          const body = readFileSync(path)
          writeFileSync(`${path}.br`, brotliCompressSync(body))
          writeFileSync(`${path}.gz`, gzipSync(body, { level: 9 }))
        }
      }
    },
  }
}

/** One file that runs on Node alone. */
export default defineConfig({
  css: common.css,
  publicDir: false,
  plugins: [packFiles()],
  build: {
    ssr: 'demo/server.ts',
    outDir: 'dist/demo',
    target: 'node20',
    rolldownOptions: { output: { entryFileNames: 'server.mjs' } },
  },
  ssr: { noExternal: true },
})
