import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  plugins: [vue()],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  test: {
    silent: 'passed-only',
    // Far from any school: what takes the phone's time for the school's shows.
    env: { TZ: 'America/New_York' },
    // A machine may be busy with much else.
    testTimeout: 20_000,
    projects: [
      { extends: true, test: { name: 'app', include: ['{src,hybrid}/**/*.test.ts'], environment: 'jsdom' } },
      { extends: true, test: { name: 'demo school', include: ['demo/**/*.test.ts'] } },
    ],
  },
})
