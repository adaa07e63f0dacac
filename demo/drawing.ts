import { Reply } from './topic'

/** What the pictures that are drawn from words have in common. */

/** Light and dark. */
export const colours = [
  ['#5b7fd6', '#2f4f9f'],
  ['#52c98a', '#1f9d62'],
  ['#ff8a92', '#e5505f'],
  ['#2ec4b0', '#0f9488'],
  ['#9a86ff', '#6a4fe8'],
  ['#3ea6ff', '#1873e8'],
  ['#ff9d57', '#ec6a2c'],
] as const

const figures = import.meta.glob<string>(['./data/covers/*.svg', './data/stationery/*.svg'], { eager: true, query: '?raw', import: 'default' })
const figuresByName = new Map(Object.entries(figures).map(([path, svg]) => [path.replace(/.*\/|\.svg$/g, ''), svg]))

/** One of the drawn figures, to be laid into a picture as a square. */
export const figure = (name: string, x: number, y: number, size: number): string =>
  figuresByName.get(name)!.replace('<svg', `<svg x="${x}" y="${y}" width="${size}" height="${size}"`)

const words = new Intl.Segmenter('zh', { granularity: 'word' })

/** Lines of a few characters, without tearing a word apart. */
export function wrap(text: string, widest: number): string[] {
  const lines = ['']
  for (const { segment } of words.segment(text)) {
    if (segment === '（' || (lines.at(-1) + segment).length > widest) lines.push('')
    lines[lines.length - 1] += segment
  }
  return lines.filter(Boolean)
}

export const drawn = (svg: string): Reply => new Reply(200, svg, { 'content-type': 'image/svg+xml;charset=UTF-8', 'cache-control': 'public,max-age=86400' })
