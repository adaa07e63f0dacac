import { defineConfig } from '@playwright/test'
import { findQuickest } from './scripts/chromium.mjs'

const port = Number(process.env.PORT ?? 8099)

export default defineConfig({
  testDir: 'tests',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  workers: '75%',
  // A busy machine may be too slow once; the report then calls the journey flaky.
  retries: 1,
  expect: { timeout: 10_000 },
  reporter: 'list',
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    launchOptions: { executablePath: findQuickest() },
    contextOptions: { reducedMotion: 'reduce' },
    // What it answers no journey can route. Those that start without a network ask for it.
    serviceWorkers: 'block',
  },
  webServer: {
    command: 'node dist/demo/server.mjs',
    url: `http://localhost:${port}/mobile/`,
    reuseExistingServer: !process.env.CI,
    env: { PORT: String(port) },
  },
})
