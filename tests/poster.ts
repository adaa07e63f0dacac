import { readFile } from 'node:fs/promises'
import type { Download, Page } from '@playwright/test'
import { decodeQR } from 'qr/decode.js'

/** The address that the code on a saved poster opens; `from` is a corner shortly above it, `size` reaches beyond it. */
export async function codeOn(page: Page, saved: Download, from = [440, 890], size = 280): Promise<URL> {
  const file = await readFile(await saved.path(), 'base64')
  const code = await page.evaluate(
    async ([picture, x, y, size]) => {
      const image = Object.assign(new Image(), { src: `data:image/jpeg;base64,${picture}` })
      await image.decode()
      const brush = Object.assign(document.createElement('canvas'), { width: size, height: size }).getContext('2d')!
      brush.drawImage(image, -x, -y)
      return { width: size, height: size, data: Array.from(brush.getImageData(0, 0, size, size).data) }
    },
    [file, ...from, size] as [string, number, number, number],
  )
  return new URL(decodeQR({ ...code, data: Uint8Array.from(code.data) }))
}
