import { readFile } from 'node:fs/promises'
import type { Download, Page } from '@playwright/test'
import { decodeQR } from 'qr/decode.js'

/** The address that the code on a saved poster opens. */
export async function codeOn(page: Page, saved: Download): Promise<URL> {
  const file = await readFile(await saved.path(), 'base64')
  const code = await page.evaluate(async (picture) => {
    const image = Object.assign(new Image(), { src: `data:image/jpeg;base64,${picture}` })
    await image.decode()
    const brush = Object.assign(document.createElement('canvas'), { width: 280, height: 280 }).getContext('2d')!
    brush.drawImage(image, -440, -890)
    return { width: 280, height: 280, data: Array.from(brush.getImageData(0, 0, 280, 280).data) }
  }, file)
  return new URL(decodeQR({ ...code, data: Uint8Array.from(code.data) }))
}
