import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { themeColor, themeColors } from './themes'

it('gives the tab bar the accent colour of the style sheet', () => {
  const rules = readFileSync('src/styles/theme.css', 'utf8').toLowerCase().split('}')
  for (const [key, color] of Object.entries(themeColors)) {
    const selector = new RegExp(`\\.theme-${key.replace('-theme-color', '')}[, ]*[\\n{]`)
    expect(rules.find((rule) => selector.test(rule)), key).toContain(`--color-main: ${color.toLowerCase()};`)
  }
})

it('keeps the blue of the app for a theme name it does not know', () => {
  expect(themeColor('turquoise')).toBe(themeColor('blue'))
})
