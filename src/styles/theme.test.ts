/*
 * Calculates from the text of the style sheets whether the colours of each theme can be read on
 * each other, and searches the app's styles for declarations that would get round the palette or
 * the scale of sizes. Nothing is rendered: regular expressions pick out the values, so the tests
 * depend on how the sheets are written. The paths are relative, so the tests have to run from the
 * project's root.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const sheet = readFileSync('src/styles/theme.css', 'utf8')

/** The colours of a theme, which go over those that all have in common. */
function colorsOf(theme: string): Record<string, string> {
  // Each piece is one selector with its declarations. The blank after the name matters: without it
  // `.theme-blue-zh` would pass for blue.
  const own = sheet.split('}').filter((rule) => !/\.theme-/.test(rule) || rule.includes(`.theme-${theme} `))
  // Of two entries with the same name the later one wins, so a theme's rule has to stand below the
  // common ones in the sheet.
  return Object.fromEntries(Array.from(own.join('').matchAll(/(--color-[\w-]+): ([^;]+);/g), ([, name, value]) => [name, value]))
}

/** From 0, black, to 1, white. */
function brightness(hex: string): number {
  // Where each channel begins in `#rrggbb`. In the short form the same starts give the places 1, 2
  // and 3, and the digit is doubled: `#fa0` is read as ff, aa, 00.
  const [red, green, blue] = [1, 3, 5].map((start) => {
    const part = parseInt(hex.length < 7 ? hex[(start + 1) / 2]!.repeat(2) : hex.slice(start, start + 2), 16) / 255
    // Undoes the sRGB curve, since only linear light may be added up.
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

/**
 * The contrast ratio of WCAG, from 1 for equal colours to 21 for black and white; the order of the
 * two doesn't matter.
 */
const contrast = (...colors: [string, string]): number => {
  const [dark, light] = colors.map(brightness).toSorted((one, other) => one - other)
  return (light! + 0.05) / (dark! + 0.05)
}

/**
 * The text's colour comes first, then what it lies on, both without `--color-`.
 */
const pairs = [
  ['main-strong', 'card'], ['main-strong', 'ground'], ['main-strong', 'main-soft'], ['on-main', 'main-ground'],
  ['text', 'ground'], ['text-2', 'ground'], ['text-3', 'ground'], ['text-3', 'fill'], ['price', 'card'], ['card', 'price'],
  ['success', 'success-soft'], ['warning', 'warning-soft'], ['danger', 'danger-soft'],
] as const

test.each(['blue', 'red', 'green', 'orange', 'purple'])('each text of the %s theme can be read on its ground', (theme) => {
  const colors = colorsOf(theme)
  // A colour may refer to another one. It is looked up in the same theme, so a common alias leads
  // to that theme's own colour.
  const hex = (name: string): string => {
    const value = colors[`--color-${name}`]!
    return value.startsWith('var(') ? hex(value.slice('var(--color-'.length, -1)) : value
  }
  // 4.5 is the least that WCAG level AA asks for text of normal size. Comparing the list itself
  // makes a failure name the pairs.
  expect(pairs.filter(([text, ground]) => contrast(hex(text), hex(ground)) < 4.5)).toEqual([])
})

test('each text in a theme of the shop can be read on its ground', () => {
  // The dot matches no line break, so a theme is found only if its rule has both colours on one
  // line, the light one first.
  const themes = readFileSync('src/styles/shop-themes.css', 'utf8').matchAll(/(\.theme\d) \{.*--shop-light: (#\w+);.*--shop-deep: (#\w+)/g)
  const weakest = Array.from(themes, ([, theme, light, deep]) => [theme, Math.min(contrast(deep!, light!), contrast(deep!, '#f8f8f8'))] as const)
  // Without this count, a pattern that finds nothing would let the next check pass.
  expect(weakest).toHaveLength(6)
  expect(weakest.filter(([, found]) => found < 4.5)).toEqual([])
})

/** Where the app's styles say this. */
function find(wanted: RegExp): string[] {
  const filesIn = (folder: string): string[] => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`)
  const files = [...filesIn('src'), ...filesIn('hybrid')].filter((file) => /\.(vue|css)$/.test(file))
  // Sorted, because the expected list below depends on the order of the files.
  return files.toSorted().flatMap((file) => Array.from(readFileSync(file, 'utf8').matchAll(wanted), ([found]) => `${file}: ${found}`))
}

test('the colour of texts is no ground: under texts lies main-ground, which may be lighter', () => {
  expect(find(/background[\w-]*: var\(--color-main-strong\)/g)).toEqual([])
})

// A match runs up to the semicolon or brace, which is why some expected entries end with a blank.
test('every text has a size of the scale, so that none shrinks below what can be read', () => {
  // But for the layout unit itself, one glyph that is a picture, and a contract, whose frame has no theme.
  expect(find(/(?<![\w-])font-size: (?!var\(--font-|max\(.*var\(--font-|inherit)[^;}]+/g)).toEqual([
    'hybrid/html/brand/brand.css: font-size: calc(100vw / 120)',
    'hybrid/html/brand/brand.css: font-size: calc(100vw / 23.4375) ',
    'hybrid/html/brand/brand.css: font-size: min(100vw / 23.4375, 18px) ',
    'hybrid/html/signContract/ContractText.vue: font-size: 20px ',
    'hybrid/html/signContract/ContractText.vue: font-size: 17px ',
    'src/styles/global.css: font-size: calc(100vw / 7.5)',
    'src/styles/global.css: font-size: 50px ',
  ])
})
