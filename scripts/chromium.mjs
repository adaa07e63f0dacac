import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']
const elsewhere = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

const onPath = (name) => (process.env.PATH ?? '').split(delimiter).map((folder) => join(folder, name))
const firstOf = (files) => [process.env.CHROMIUM ?? '', ...files].find((file) => file && existsSync(file))

/** A whole browser: the one named in CHROMIUM, else the first found on this machine. */
export const findChromium = () => firstOf([...names.flatMap(onPath), ...elsewhere])

/** Chromium without windows, in which journeys take half the time. It shows no documents. */
const findShell = () => firstOf(onPath('chromium-headless-shell'))

/** The quickest browser there is for journeys. */
export const findQuickest = () => findShell() ?? findChromium()

/** Installs them with Debian's package manager, where that is possible. */
function install(...packages) {
  if (process.getuid?.() !== 0) return
  const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  try {
    execFileSync('apt-get', ['update', '-qq'], options)
    execFileSync('apt-get', ['install', '-y', '-qq', ...packages], options)
  } catch {
    // Whoever asked says what the person can do.
  }
}

/** The same for scripts that can't do without: they end where there is none and none can be installed. */
export function needChromium() {
  if (!findChromium()) install('chromium', 'fonts-noto-cjk')
  if (findChromium()) return findChromium()
  console.error('This needs a browser: please install Chromium or Chrome, or name one in the variable CHROMIUM.')
  process.exit(1)
}

/** For journeys, which can do without the quick one. */
export function needBrowsers() {
  needChromium()
  if (!findShell()) install('chromium-headless-shell')
}
