import { downloadFile } from './transfer'

/** Lets the person choose pictures or take one with the camera; none when they think better of it. */
export function choosePictures({ several = false } = {}): Promise<File[]> {
  return new Promise((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', multiple: several })
    input.onchange = () => resolve(Array.from(input.files ?? []))
    input.oncancel = () => resolve([])
    input.click()
  })
}

/** Puts the picture at an address among the person's own, which in a browser are their downloads. Rejects with a reason to show. */
export async function savePicture(address: string): Promise<void> {
  const { status, file } = await downloadFile(address).catch(() => ({ status: 0, file: new Blob() }))
  if (status !== 200 || !file.type.startsWith('image/')) throw '图片保存失败'
  const ending = file.type.slice('image/'.length).replace(/\+.*/, '')
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, download: `${Date.now()}.${ending}` }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
