import { fileURLToPath } from 'node:url'

/** Layout units: 750 to the window's width. The root font size in the global styles is the other half of the rule. */
const layoutUnits = {
  postcssPlugin: 'layout-units',
  Declaration(declaration: { value: string }) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/(-?\d*\.?\d+)rpx\b/g, (_, units: string) => (Number(units) === 750 ? '100vw' : `${Number(units) / 100}rem`))
  },
}

/** What holds for the app and for the web pages beside it. */
export const common = {
  base: '/mobile/',
  resolve: { alias: { '@': fileURLToPath(new URL('../src', import.meta.url)) } },
  css: { postcss: { plugins: [layoutUnits] } },
}
