import { spawn } from 'node:child_process'
import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

/** All names that carry the digest of a file's content become others. */
const rename = (text: string): string => text.replace(/-[\w-]([\w-]{7}\.(?:js|css)\b)/g, '-R$1')

export interface OwnSchool {
  origin: string
  /** Puts another release of the app in the place of the one that is there. */
  release(): void
  end(): void
}

/** A school with an app of its own, which can be replaced without troubling other journeys. */
export async function startOwnSchool(): Promise<OwnSchool> {
  const folder = mkdtempSync(join(tmpdir(), 'school-'))
  const app = join(folder, 'dist/app')
  cpSync('dist/app', app, { recursive: true, filter: (path) => !/\.(br|gz)$/.test(path) })
  symlinkSync(resolve('dist/static'), join(folder, 'dist/static'))
  const server = spawn(process.execPath, [resolve('dist/demo/server.mjs')], { cwd: folder, env: { ...process.env, PORT: '0' } })
  const origin = await new Promise<string>((found) =>
    server.stdout.on('data', (said) => {
      const address = /http:\/\/localhost:\d+/.exec(String(said))?.[0]
      if (address) found(address)
    }),
  )
  return {
    origin,
    release() {
      for (const name of readdirSync(app, { recursive: true, encoding: 'utf8' }).filter((path) => /\.(js|css|html)$/.test(path))) {
        const path = join(app, name)
        writeFileSync(path, rename(readFileSync(path, 'utf8')).replace(/(?<=name:`)[0-9a-f]{16}/, 'another'))
        renameSync(path, rename(path))
      }
    },
    end() {
      server.kill()
      rmSync(folder, { recursive: true, force: true })
    },
  }
}
