import { icons } from '@iconify-json/ri'
import type { Plugin } from 'vite'
import { glyphs } from './glyphs.ts'

const ID = 'virtual:glyphs.css'

/** Two decimals are finer than any screen shows, and a good part of the file's size. */
const rounded = (path: string): string =>
  path.replace(/-?\d*\.\d+/g, (number) => {
    const short = String(Number(Number(number).toFixed(2))).replace(/^(-?)0\./, '$1.')
    // The point also parted the number from its neighbours.
    return short.includes('.') ? short : ` ${short} `
  })

/** One rule for each icon, as a mask that `global.css` fills with the text's colour. */
function glyphRules(): string {
  const classes = new Map<string, string[]>()
  for (const [name, icon] of Object.entries(glyphs)) classes.set(icon, [...(classes.get(icon) ?? []), `.icon-${name}`])
  return [...classes]
    .map(([icon, selectors]) => {
      const drawing = icons.icons[icon]
      if (!drawing) throw new Error(`There is no icon "${icon}" for ${selectors}`)
      const body = rounded(drawing.body).replaceAll('"', "'").replaceAll(" fill='currentColor'", '')
      const svg = `<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24'>${body}</svg>`
      return `${selectors}{--glyph:url("data:image/svg+xml,${svg.replace(/[<>#%]/g, encodeURIComponent)}")}`
    })
    .join('\n')
}

/** Answers `import('virtual:glyphs.css')` with the glyph classes. */
export function glyphStyles(): Plugin {
  return {
    name: 'glyph-styles',
    resolveId: (id) => (id === ID ? `\0${ID}` : undefined),
    load: (id) => (id === `\0${ID}` ? glyphRules() : undefined),
  }
}
