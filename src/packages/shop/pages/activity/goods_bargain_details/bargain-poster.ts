/*
 * Paints a poster of 597 by 850 from a background, the product's picture, a code and the texts on
 * the price, and returns the drawing's address. The pictures are awaited one after the other, and
 * the texts come last.
 */
import { config } from '@/config'
import { createDrawing } from '@/runtime'
import type { BargainInfo } from '@/services/shop/bargains'
import { posterNumber } from '@/services/shop/theme-pictures'
import { yuan } from '@/utils/money'

/** Asks friends to cut the price, with the code that leads them to the bargain. */
export async function drawBargain({ title, image }: BargainInfo, code: string, price: string, surplusPrice: string): Promise<string> {
  const drawing = createDrawing(597, 850)
  // The background fills the whole drawing, so it must come first: painted later, it would cover
  // the rest.
  await drawing.picture(`${config.imageUrl}/bargain_post${posterNumber()}.png`, { x: 0, y: 0, width: 597, height: 850 })
  await drawing.picture(image, { x: 118, y: 60, width: 360, height: 360 })
  await drawing.picture(code, { x: 400, y: 640, width: 150, height: 150 })
  drawing.text(title, { x: 48, y: 480, size: 28, color: '--color-text', bold: true, width: 500, lines: 2 })
  // The label's width places the price 16 behind it: a label 78 wide ends at 126, and the price
  // starts at 64 + 78 = 142.
  const width = drawing.text('已砍至', { x: 48, y: 600, size: 26, color: '--color-text-2' })
  drawing.text(yuan(price), { x: 64 + width, y: 600, size: 44, color: '--color-price', bold: true })
  // From 48 and 330 wide, the text ends at 378, short of the code at 400.
  drawing.text(`还剩${surplusPrice}元砍价成功`, { x: 48, y: 720, size: 26, color: '--color-text-2', width: 330, lines: 2 })
  return drawing.address()
}
