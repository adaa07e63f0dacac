import { createHash } from 'node:crypto'
import { build, type Plugin, type Rolldown, type UserConfig } from 'vite'

/** What a learner uses without a network, with all that it fetches later. */
const OFFLINE = /\/src\/(main\.ts|runtime\/ciphers\.ts|packages\/course\/views\/(downloadPage|tv)\/.*\.vue)$/
/** Styles alone are no chunk. */
const GLYPHS = /glyphs.*\.css$/
/** To every page, and to home layouts, of which none shows without a network. */
const LEADS_ON = /\/src\/(page-files|views\/homes\/home\/layouts)\.ts$/

/** The modules that these lead to, themselves included. */
function ledTo(roots: string[], context: Rolldown.PluginContext): Set<string> {
  const found = new Set(roots)
  for (const id of found) {
    const { importedIds = [], dynamicallyImportedIds = [] } = context.getModuleInfo(id) ?? {}
    for (const next of [...importedIds, ...(LEADS_ON.test(id) ? [] : dynamicallyImportedIds)]) found.add(next)
  }
  return found
}

/** Writes `src/service-worker.ts` beside the app, with the list of what it keeps. */
export function serviceWorker(config: UserConfig): Plugin {
  return {
    name: 'service-worker',
    apply: 'build',
    enforce: 'post',
    async generateBundle(_, bundle) {
      const roots = Array.from(this.getModuleIds()).filter((id) => OFFLINE.test(id))
      const modules = ledTo(roots, this)
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk' && file.moduleIds.some((id) => modules.has(id)))
      const files = chunks.flatMap((chunk) => {
        const { importedCss = [], importedAssets = [] } = (chunk as Rolldown.OutputChunk).viteMetadata ?? {}
        return [chunk.fileName, ...importedCss, ...importedAssets]
      })
      const glyphs = Object.keys(bundle).filter((name) => GLYPHS.test(name))
      const page = String((bundle['index.html'] as Rolldown.OutputAsset).source)
      const release = { page, files: Array.from(new Set([...files, ...glyphs]), (file) => config.base + file).sort() }
      const name = createHash('sha256').update(JSON.stringify(release)).digest('hex').slice(0, 16)
      const options = { input: 'src/service-worker.ts', output: { format: 'iife' as const } }
      const define = { RELEASE: JSON.stringify({ name, ...release }) }
      const own = { write: false, rolldownOptions: options }
      const built = await build({ ...config, configFile: false, logLevel: 'warn', define, build: own })
      this.emitFile({ type: 'asset', fileName: 'service-worker.js', source: (built as Rolldown.RolldownOutput).output[0].code })
    },
  }
}
