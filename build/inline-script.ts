import vue from '@vitejs/plugin-vue'
import { build, type Plugin, type Rolldown, type UserConfig } from 'vite'

/** Puts a script into the pages themselves, so that it needn't be fetched. */
export function inlineScript(input: string, config: UserConfig): Plugin {
  const options = { input, output: { format: 'iife' as const }, treeshake: { moduleSideEffects: false } }
  return {
    name: 'inline-script',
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
