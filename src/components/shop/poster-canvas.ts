import { createDrawing } from '@/runtime'
import { Sub, yuan, type Amount } from '@/utils/money'

/**
 * Draws the poster of a product or course, which can be shown and saved under the address that it returns. It rejects when one of the
 * pictures can't be had.
 */
export async function PosterCanvas(
  [background, picture, code]: [background: string, picture: string, code: string],
  name: string,
  price: Amount,
  otPrice?: Amount,
): Promise<string> {
  const drawing = createDrawing(750, 1190)
  await drawing.picture(background, { x: 0, y: 0, width: 750, height: 1190 })
  await drawing.picture(picture, { x: 60, y: 60, width: 630, height: 630 })
  await drawing.picture(code, { x: 480, y: 920, width: 210, height: 210 })
  drawing.text(name, { x: 60, y: 750, size: 34, color: '--color-text', bold: true, width: 630, lines: 2 })
  const width = drawing.text(yuan(price), { x: 60, y: 870, size: 48, color: '--color-price', bold: true })
  if (Sub(otPrice, price) > 0) drawing.text(yuan(otPrice), { x: 84 + width, y: 868, size: 28, color: '--color-text-3', struck: true })
  return drawing.address()
}
