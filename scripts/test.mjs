/*
 * Runs the checks one after another; the first that fails ends the run with its status.
 */
import { needBrowsers } from './chromium.mjs'
import { installPackages, run } from './setup.mjs'

installPackages()
needBrowsers()
for (const step of ['types', 'lint', 'unit', 'build', 'journeys']) run('npm', 'run', '--silent', step)
