import { randomUUID } from 'node:crypto'
import { Refusal, remember, type Call } from './topic'

const PICTURE_TYPES: Record<string, string> = { 'image/png': 'png', 'image/jpeg': 'jpg', 'image/gif': 'gif', 'image/webp': 'webp' }
const PICTURE_SIZE = 10 * 1024 * 1024

/** Pictures that members have uploaded, by name. */
export const uploads = remember('uploads', () => new Map<string, { type: string; body: Buffer }>())

/** Members only show pictures that lie with us; the path alone holds at every address of the service. */
export const ownPicture = (address: string): string | undefined => /\/static\/[\w./-]+$/.exec(address)?.[0]

export async function storePicture(call: Call): Promise<string> {
  const picture = Object.values(call.data).find((value) => value instanceof File)
  const ending = PICTURE_TYPES[picture?.type ?? '']
  if (!picture || !ending) throw new Refusal(400, '请上传图片文件')
  if (picture.size > PICTURE_SIZE) throw new Refusal(400, '图片不能超过10MB')
  const name = `${randomUUID()}.${ending}`
  uploads(call).set(name, { type: picture.type, body: Buffer.from(await picture.arrayBuffer()) })
  return `/static/upload/${name}`
}
