import { findChromium, installChromium } from './chromium.mjs'
import { installPackages, run } from './setup.mjs'

installPackages()
if (!findChromium() && !installChromium()) {
  console.error('The journeys walk in a browser: please install Chromium or Chrome, or name one in the variable CHROMIUM.')
  process.exit(1)
}
for (const step of ['types', 'lint', 'unit', 'build', 'journeys']) run('npm', 'run', '--silent', step)
