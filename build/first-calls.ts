import vue from '@vitejs/plugin-vue'
import { build, type Plugin, type Rolldown, type UserConfig } from 'vite'

/** Puts `src/ahead.ts` into the start page itself, so that it needn't be fetched. */
export function firstCalls(config: UserConfig): Plugin {
  const options = { input: 'src/ahead.ts', output: { format: 'iife' as const }, treeshake: { moduleSideEffects: false } }
  return {
    name: 'first-calls',
    apply: 'build',
    transformIndexHtml: {
      // Before the tags of the files, since a stylesheet on its way holds up scripts.
      order: 'pre',
      async handler() {
        const own = { write: false, rolldownOptions: options }
        const built = await build({ ...config, configFile: false, logLevel: 'warn', plugins: [vue()], build: own })
        return [{ tag: 'script', children: (built as Rolldown.RolldownOutput).output[0].code, injectTo: 'head' }]
      },
    },
  }
}
