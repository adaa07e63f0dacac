/*
 * Installs the packages when needed, builds, then runs the built server in this same process.
 */
import { installPackages, run } from './setup.mjs'

installPackages()
run('npm', 'run', '--silent', 'build')
await import('../dist/demo/server.mjs')
