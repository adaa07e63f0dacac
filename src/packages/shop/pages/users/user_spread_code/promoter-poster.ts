import { createDrawing } from '@/runtime'

/** Where the name's text begins, and how far it may reach. */
const NAME = { x: 270, width: 400, size: 28, color: '--color-text' }

/** A promoter's poster: its background, their code and who invites. Rejects when one of the pictures can't be had. */
export async function drawPromoter(background: string, code: string, nickname: string): Promise<string> {
  const drawing = createDrawing(750, 1190)
  await drawing.picture(background, { x: 0, y: 0, width: 750, height: 1190 }, { isStretched: true })
  await drawing.picture(code, { x: 110, y: 925, width: 140, height: 140 })
  drawing.text(nickname, { ...NAME, y: 980 })
  drawing.text('邀请您加入', { ...NAME, y: 1020 })
  return drawing.address()
}
