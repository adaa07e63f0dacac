import type { Locator } from '@playwright/test'

/** The colour of the left edge of each film, as `demo/films/make-films.mjs` paints it. */
const colors = { listen: [0x1d, 0x5f, 0xbf], notes: [0x0d, 0x7a, 0x5f], exercises: [0xb4, 0x53, 0x0a], review: [0x6b, 0x3f, 0xa0], methods: [0x8a, 0x1f, 0x4b] }

/** The name of the film whose picture a video shows; undefined while there is none. */
export async function filmIn(video: Locator): Promise<string | undefined> {
  const seen = await video.evaluate((element: HTMLVideoElement) => {
    const canvas = new OffscreenCanvas(1, 1).getContext('2d')!
    canvas.drawImage(element, 5, 5, 1, 1, 0, 0, 1, 1)
    return Array.from(canvas.getImageData(0, 0, 1, 1).data)
  })
  // Colours come out of a film a little different.
  return Object.entries(colors).find(([, color]) => seen[3] && color.every((part, index) => Math.abs(part - seen[index]!) < 12))?.[0]
}
