import { defineConfig } from 'vite'

/** One file that runs on Node alone. */
export default defineConfig({
  publicDir: false,
  build: {
    ssr: 'demo/server.ts',
    outDir: 'dist/demo',
    target: 'node20',
    rolldownOptions: { output: { entryFileNames: 'server.mjs' } },
  },
  ssr: { noExternal: true },
})
