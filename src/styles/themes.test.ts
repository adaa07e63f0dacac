/*
 * Keeps the accent colours in the script equal to those in the style sheet, and checks the
 * fallback for unknown names.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { themeColor, themeColors } from './themes'

test('the tab bar has the accent colour of the style sheet', () => {
  const rules = readFileSync('src/styles/theme.css', 'utf8').toLowerCase().split('}')
  for (const [key, color] of Object.entries(themeColors)) {
    // After the name only commas or blanks may come before the brace or line end, so blue doesn't
    // find `.theme-blue-zh`.
    const selector = new RegExp(`\\.theme-${key.replace('-theme-color', '')}[, ]*[\\n{]`)
    expect(rules.find((rule) => selector.test(rule)), key).toContain(`--color-main: ${color.toLowerCase()};`)
  }
})

test('an unknown theme name keeps the blue of the app', () => {
  expect(themeColor('turquoise')).toBe(themeColor('blue'))
})
