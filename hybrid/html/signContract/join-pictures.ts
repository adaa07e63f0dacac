/** Square pictures side by side, as one. */
export async function joinPictures(addresses: string[], side: number): Promise<string> {
  const joined = document.createElement('canvas')
  joined.width = addresses.length * side
  joined.height = side
  const surface = joined.getContext('2d')!
  const pictures = addresses.map((src) => Object.assign(new Image(), { src }))
  // One that isn't decoded yet would be left out.
  await Promise.all(pictures.map((picture) => picture.decode()))
  for (const [place, picture] of pictures.entries()) surface.drawImage(picture, place * side, 0, side, side)
  return joined.toDataURL()
}
