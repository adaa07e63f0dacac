import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  plugins: [vue()],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  test: {
    silent: 'passed-only',
    // A machine may be busy with much else.
    testTimeout: 20_000,
    projects: [
      { extends: true, test: { name: 'app', include: ['{src,hybrid}/**/*.test.ts'], environment: 'jsdom' } },
      { extends: true, test: { name: 'demo school', include: ['demo/**/*.test.ts'] } },
    ],
  },
})
