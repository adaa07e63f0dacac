import { downloadFile } from './transfer'

interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** One of the theme, such as "--color-text", or any other, such as "#333". */
type Color = string

interface TextStyle {
  x: number
  /** Of the baseline of its first line. */
  y: number
  size: number
  color: Color
  /** `x` is its middle. */
  isCentred?: boolean
  bold?: boolean
  /** A text that is wider goes on in the next line, and ends with "…" where there are no more `lines`. */
  width?: number
  lines?: number
  struck?: boolean
}

export interface Drawing {
  /**
   * Draws the whole picture in the middle of the box; where the shapes differ its colours fill the rest, or it is stretched.
   * Rejects when it can't be had.
   */
  picture(address: string, box: Box, options?: { isStretched?: boolean }): Promise<void>
  /** Returns the width of its last line. */
  text(text: string, style: TextStyle): number
  /** A frame around the box; one without width or height is a line. */
  frame(box: Box, color: Color, thickness: number): void
  /** The finished picture, as an address that shows and saves it. */
  address(): string
}

/** In ms. Somebody waits for the drawing. */
const TIMEOUT = 10_000

/** A picture that the browser has fetched for an image may not be read again, so it's fetched as a file. */
async function load(address: string): Promise<HTMLImageElement> {
  const { file } = await downloadFile(address, { signal: AbortSignal.timeout(TIMEOUT) })
  const image = new Image()
  image.src = URL.createObjectURL(file)
  await image.decode().finally(() => URL.revokeObjectURL(image.src))
  return image
}

/** In px. Drawn large again, so few of them flow into each other. */
const BLURRED = 8

function blur(image: HTMLImageElement): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width: BLURRED, height: BLURRED })
  canvas.getContext('2d')!.drawImage(image, 0, 0, BLURRED, BLURRED)
  return canvas
}

function wrap(text: string, fits: (line: string) => boolean, lines: number): string[] {
  const wrapped = ['']
  for (const sign of text) {
    const line = wrapped.at(-1)! + sign
    if (fits(line)) wrapped[wrapped.length - 1] = line
    else if (wrapped.length < lines) wrapped.push(sign.trim())
    else {
      let last = wrapped.pop()!
      while (last && !fits(last + '…')) last = last.slice(0, -1)
      return [...wrapped, last + '…']
    }
  }
  return wrapped
}

/** Draws a picture piece by piece, each over those before. Lengths are px of the picture. */
export function createDrawing(width: number, height: number): Drawing {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const brush = canvas.getContext('2d')!
  const theme = getComputedStyle(document.documentElement)
  const read = (color: Color): string => theme.getPropertyValue(color) || color

  return {
    async picture(address, { x, y, width, height }, { isStretched } = {}) {
      const image = await load(address)
      if (isStretched) return brush.drawImage(image, x, y, width, height)
      const scale = Math.min(width / image.width, height / image.height)
      const [w, h] = [image.width * scale, image.height * scale]
      if (width - w > 1 || height - h > 1) brush.drawImage(blur(image), 1, 1, BLURRED - 2, BLURRED - 2, x, y, width, height)
      brush.drawImage(image, x + (width - w) / 2, y + (height - h) / 2, w, h)
    },
    text(text, { x, y, size, color, isCentred, bold, width: widest = Infinity, lines = 1, struck }) {
      brush.font = `${bold ? 600 : 400} ${size}px ${theme.getPropertyValue('--font-family')}`
      brush.fillStyle = read(color)
      brush.textAlign = isCentred ? 'center' : 'left'
      const measure = (line: string): number => brush.measureText(line).width
      const wrapped = wrap(text, (line) => measure(line) <= widest, lines)
      for (const [index, line] of wrapped.entries()) brush.fillText(line, x, y + index * size * 1.4)
      const last = measure(wrapped.at(-1)!)
      if (struck) brush.fillRect(x, y - size * 0.36, last, size / 14)
      return last
    },
    frame({ x, y, width, height }, color, thickness) {
      brush.strokeStyle = read(color)
      brush.lineWidth = thickness
      brush.strokeRect(x, y, width, height)
    },
    address: () => canvas.toDataURL('image/jpeg', 0.9),
  }
}
