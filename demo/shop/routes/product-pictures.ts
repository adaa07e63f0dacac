/*
 * Draws every product picture as an SVG when it is asked for, from the product's data alone. The
 * name in the address gives the product and the view, which is either a named one or the index of
 * a SKU. The frame picks the colours and defines the gradient called cover, and the drawings
 * placed inside it refer to that gradient, so they only work within the frame.
 */
import { goods, type Goods } from '../../data/products'
import { colours, drawn, figure, wrap } from '../../drawing'
import { escapeHtml, number } from '../../fields'
import { Refusal, type Routes } from '../../topic'
import { views } from '../products'

/** Values of attributes that name a colour. */
const named: Record<string, (typeof colours)[number]> = { 海蓝: colours[5], 草绿: colours[1], 暖橙: colours[6] }

/**
 * The y is the baseline of the first line, and the others follow at 1.25 times the size: at 60
 * they are 75 apart.
 */
const text = (lines: string[], x: number, y: number, size: number, fill: string): string => {
  const placed = lines.map((line, index) => `<text x="${x}" y="${y + index * size * 1.25}">${escapeHtml(line)}</text>`)
  return `<g font-size="${size}" fill="${fill}">${placed.join('')}</g>`
}

/** A closed book, 360 wide and 490 high. */
function closedBook({ title, picture }: Goods): string {
  // Takes a character to be as wide as the font size and fits the longest line into 296: eight
  // characters give 37, while four would give 74 and are held at 56.
  const size = Math.min(56, Math.floor(296 / Math.max(...title.map(({ length }) => length))))
  return `<path fill="#b9c2d3" d="M24 10h350v490H24z"/><path fill="#fff" d="M24 6h342v486H24z"/>
<rect width="356" height="488" rx="8" fill="url(#cover)"/><path d="M8 0h24v488H8a8 8 0 0 1-8-8V8a8 8 0 0 1 8-8z" opacity=".16"/>
${text(title, 46, 96, size, '#fff')}${figure(picture, 86, 226, 236)}`
}

/** The same book open, 620 wide and 400 high. */
const openBook = ({ info, picture }: Goods): string => `<rect y="8" width="620" height="400" rx="10" fill="url(#cover)"/>
<path fill="#fff" d="M12 0h290q8 0 8 8q0-8 8-8h290v390H12z"/><path d="M296 0q14 0 14 8v382h-14zM324 0q-14 0-14 8v382h14z" opacity=".08"/>
<rect x="36" y="36" width="236" height="318" rx="8" fill="url(#cover)"/>${figure(picture, 54, 96, 200)}
${text(wrap(info.split('，')[0]!, 8), 342, 62, 30, '#2d3142')}
<path stroke="#c6cddb" stroke-width="8" stroke-linecap="round" d="M346 150h230M346 182h230M346 214h170M346 262h230M346 294h230M346 326h120"/>`

const points = ({ info, picture }: Goods): string => `<path fill="url(#cover)" d="M0 0h750v750H0z"/>
<circle cx="610" cy="610" r="230" fill="#fff" opacity=".16"/>${figure(picture, 440, 440, 260)}
${text(
  info.split('，').flatMap((clause) => wrap(clause, 10)),
  64,
  150,
  60,
  '#fff',
)}`

const moved = (x: number, y: number, drawing: string): string => `<g transform="translate(${x} ${y})">${drawing}</g>`

/**
 * The selling points look alike for every kind of product. A SKU's index falls through to the
 * front view, so SKUs differ only in their colours and label.
 */
function content(item: Goods, view: string): string {
  const { kind, picture } = item
  if (view === 'points') return points(item)
  // The open book is centred: 65 is half of what 620 leaves of 750, and 175 half of what 400
  // leaves.
  if (kind === 'book') return view === 'inside' ? moved(65, 175, openBook(item)) : moved(190, 122, closedBook(item))
  return view === 'inside' ? `<g transform="rotate(-14 375 375)">${figure(picture, 45, 45, 660)}</g>` : figure(picture, 125, 125, 500)
}

function tag(words: string): string {
  // Allows 38 for a character and 56 for the round ends, so four characters make 208, starting at
  // 271 to stay centred on 375.
  const width = words.length * 38 + 56
  return `<rect x="${375 - width / 2}" y="640" width="${width}" height="72" rx="36" fill="#2d3142"/>
<text x="375" y="689" font-size="38" fill="#fff" text-anchor="middle">${words}</text>`
}

function draw(item: Goods, view: string): string {
  // A named view isn't a number and finds no SKU here, so it gets no label and borrows the first
  // SKU's values for its colours.
  const sku = item.skus[Number(view)]
  const values = (sku ?? item.skus[0])?.[0].split(',') ?? []
  // The first value that names a colour decides. Otherwise the product's id does, so all its
  // pictures share the same pair.
  const [light, dark] = values.map((value) => named[value]).find(Boolean) ?? colours[item.id % colours.length]!
  return `<svg xmlns="http://www.w3.org/2000/svg" width="750" height="750" viewBox="0 0 750 750" color="${light}" font-family="sans-serif" font-weight="700">
<linearGradient id="cover" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
<path fill="#eef2f9" d="M0 0h750v750H0z"/><path fill="#dfe6f2" d="M0 560h750v190H0z"/>${content(item, view)}${sku ? tag(values.join(' ')) : ''}</svg>`
}

/** Pictures of the products: each from the front, open, with what speaks for it, and each of its SKUs. */
export const routes: Routes = {
  'GET /static/products/:name': ({ params }) => {
    // A name such as 12-inside.svg or 12-0.svg gives the id 12 and the view after the dash. One of
    // another form leaves the id undefined.
    const [, id, view = ''] = /^(\d+)-(\w+)\.svg$/.exec(params.name!) ?? []
    const item = goods.find((item) => item.id === number(id))
    // An index counts only if this very product has that SKU: with two SKUs, 0 and 1 are drawn and
    // 2 is not found.
    const isKnown = item?.skus[Number(view)] ?? views.some((known) => known === view)
    if (!item || !isKnown) throw new Refusal(404, '没有找到相关数据', 404)
    return drawn(draw(item, view))
  },
}
