/*
 * Paints a poster of 750 by 1190 that asks for people to join a group purchase, and returns the
 * drawing's address. The background, the product and the code come first, then the texts over
 * them. The title is cut into lines beforehand, as it is drawn here line by line.
 */
import { config } from '@/config'
import { createDrawing } from '@/runtime'
import type { PinkAnswer } from '@/services/shop/group-purchases'
import { isKnown } from '@/utils/money'

/** In two lines at most; of a longer title the end is missing. */
function titleLines(title: string): string[] {
  // 40 characters are still shown whole, as lines of 19 and 21. With 41, the first 36 and six dots
  // make 42, as lines of 19 and 23. Up to 20 stay on one line.
  const shown = title.length > 40 ? `${title.slice(0, 36)}......` : title
  return shown.length > 20 ? [shown.slice(0, 19), shown.slice(19)] : [shown]
}

/** Looks for people who join a group, with the code that leads there. */
export async function drawGroup({ storeCombination, count }: PinkAnswer, code: string): Promise<string> {
  const { title, image, price, people, otPrice } = storeCombination
  const drawing = createDrawing(750, 1190)
  await drawing.picture(`${config.imageUrl}/canbj.png`, { x: 0, y: 0, width: 750, height: 1190 })
  await drawing.picture(image, { x: 150, y: 350, width: 450, height: 450 })
  await drawing.picture(code, { x: 300, y: 950, width: 140, height: 140 })
  for (const [index, line] of titleLines(title).entries()) drawing.text(line, { x: 375, y: 60 + index * 40, size: 36, color: '--color-text', isCentred: true })
  // A missing price leaves its place empty, where `String(undefined)` would print the word.
  drawing.text(String(price ?? ''), { x: 250, y: 210, size: 72, color: '--color-price', isCentred: true })
  drawing.text(`${people}人团`, { x: 538, y: 198, size: 32, color: '--color-card', isCentred: true })
  // The original price and the spaces behind it appear only if it is known; the number of people
  // still wanted is shown either way.
  drawing.text(`${isKnown(otPrice) ? `原价：￥${otPrice}   ` : ''}还差 ${count}人 拼团成功`, {
    x: 375,
    y: 275,
    size: 26,
    color: '--color-text-2',
    isCentred: true,
  })
  return drawing.address()
}
