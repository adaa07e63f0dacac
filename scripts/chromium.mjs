import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']
const elsewhere = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

/** The browser that the journeys walk in: the one named in CHROMIUM, else the first found on this machine. */
export function findChromium() {
  const onPath = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)))
  return [process.env.CHROMIUM ?? '', ...onPath, ...elsewhere].find((file) => file && existsSync(file))
}

/** Installs Chromium with Debian's package manager, where that is possible. Returns whether one is there afterwards. */
function installChromium() {
  if (process.getuid?.() !== 0) return false
  const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  try {
    execFileSync('apt-get', ['update', '-qq'], options)
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium', 'fonts-noto-cjk'], options)
  } catch {
    // Whoever asked says what the person can do.
  }
  return Boolean(findChromium())
}

/** The same for scripts that can't do without: they end where there is none and none can be installed. */
export function needChromium() {
  if (findChromium() || installChromium()) return findChromium()
  console.error('This needs a browser: please install Chromium or Chrome, or name one in the variable CHROMIUM.')
  process.exit(1)
}
