import { spawnSync } from 'node:child_process'
import { copyFileSync, existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

/** Runs one of our tools in this folder and ends with it when it fails. */
export function run(...words) {
  const [command, ...rest] = words
  const { status } = spawnSync(command, rest, { stdio: 'inherit', shell: process.platform === 'win32' })
  if (status !== 0) process.exit(status ?? 1)
}

/** Installs the packages when they are missing or no longer those of the lock file. */
export function installPackages() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Node.js 20.19 or newer is needed; this is ${process.versions.node}.`)
    process.exit(1)
  }
  process.chdir(fileURLToPath(new URL('..', import.meta.url)))
  const stamp = 'node_modules/.installed'
  const lock = readFileSync('package-lock.json', 'utf8')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return
  console.log('Installing packages …')
  run('npm', 'ci', '--no-audit', '--no-fund')
  copyFileSync('package-lock.json', stamp)
}
