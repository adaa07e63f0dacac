import { posterWords } from '../../data/promotion'
import { colours, drawn } from '../../drawing'
import { ok, type Routes } from '../../topic'

/** Red, orange, green, blue and pink */
const themes: Record<string, number> = { 1: 2, 2: 6, 3: 1, 4: 5, 5: 2 }

/** Two circles on a ground in two shades of a colour, with what else stands there. */
function ground(colour: number, width: number, height: number, more = ''): string {
  const [light, dark] = colours[colour % colours.length]!
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}"><path fill="${dark}" d="M0 0h${width}v${height}H0z"/>
<circle cx="${width * 0.85}" cy="20" r="190" fill="${light}" opacity=".55"/><circle cx="90" cy="${height}" r="150" fill="${light}" opacity=".4"/>${more}</svg>`
}

const sheet = (x: number, y: number, width: number, height: number): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="24" fill="#fff"/>`

/** The price of a group stands beside a badge with its size, its code on a sheet at the coloured foot. */
const groupPoster = ground(
  3,
  750,
  1190,
  `<path fill="#fff" d="M0 0h750v850H0z"/><rect x="458" y="152" width="160" height="66" rx="33" fill="#dc2424"/>${sheet(270, 920, 200, 200)}`,
)

/** A promoter's code stands at the left of the sheet, their name beside it. */
const promoterPoster = (index: number): string =>
  ground(
    index + 1,
    750,
    1190,
    `<g fill="#fff" font-family="sans-serif" font-weight="700" text-anchor="middle" font-size="92">${posterWords[index]!.map(
      (line, place) => `<text x="375" y="${330 + place * 130}">${line}</text>`,
    ).join('')}</g>${sheet(70, 895, 610, 200)}`,
  )

/** What the shop's pages and posters of activities are drawn on, by theme. */
export const routes: Routes = {
  'GET /api-shop/front/misc/getImageDomain': ({ origin }) => ok(`${origin}/static`),

  'GET /static/veltoimage/change/:kind/:name': ({ params }) =>
    drawn(ground(themes[/[1-5]/.exec(params.name!)?.[0] ?? 1]!, 750, params.kind === 'bargain_tip' ? 220 : 400)),

  'GET /static/promoter-posters/:name': ({ params }) => drawn(promoterPoster(Number.parseInt(params.name!) % posterWords.length || 0)),

  'GET /static/images/canbj.png': () => drawn(groupPoster),

  ...Object.fromEntries(
    Object.entries(themes).map(([theme, colour]) => [
      `GET /static/images/bargain_post${theme}.png`,
      () => drawn(ground(colour, 597, 850, sheet(20, 20, 557, 810))),
    ]),
  ),
}
