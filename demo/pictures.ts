import { randomUUID } from 'node:crypto'
import { needMember, viewerOf } from './account/access'
import type { Member } from './account/members'
import { Refusal, remember, Reply, type Call } from './topic'

const PICTURE_TYPES: Record<string, string> = { 'image/png': 'png', 'image/jpeg': 'jpg', 'image/gif': 'gif', 'image/webp': 'webp' }
const PICTURE_SIZE = 10 * 1024 * 1024

interface Upload {
  type: string
  body: Buffer
  /** Whose it is. */
  userId: number
  /** They have shown it to others. All else, such as an identity card, is between them and the school's office. */
  isShown?: true
}

/** Pictures that members have uploaded, by name. */
const uploads = remember('uploads', () => new Map<string, Upload>())

/** Members only show pictures that lie with us; the path alone holds at every address of the service. */
export const ownPicture = (address: string): string | undefined => /\/static\/[\w./-]+$/.exec(address)?.[0]

const nameIn = (address: string): string => address.split('/').at(-1)!

/** Of the member: everybody sees it from now on, with what they say about themselves, a lesson or a product. */
export function showPicture(call: Call, { userId }: Member, address: string): void {
  const upload = uploads(call).get(nameIn(address))
  if (upload?.userId === userId) upload.isShown = true
}

export async function storePicture(call: Call): Promise<string> {
  const { userId } = needMember(call)
  const picture = Object.values(call.data).find((value) => value instanceof File)
  const ending = PICTURE_TYPES[picture?.type ?? '']
  if (!picture || !ending) throw new Refusal(400, '请上传图片文件')
  if (picture.size > PICTURE_SIZE) throw new Refusal(400, '图片不能超过10MB')
  const name = `${randomUUID()}.${ending}`
  uploads(call).set(name, { type: picture.type, body: Buffer.from(await picture.arrayBuffer()), userId })
  return `/static/upload/${name}`
}

/** As the phone at hand may see it, or somebody `atOffice`. */
export function sendPicture(call: Call, atOffice = false): Reply {
  const upload = uploads(call).get(call.params.name!)
  if (!upload) return new Reply(404, 'Not found')
  if (!atOffice && !upload.isShown && viewerOf(call)?.userId !== upload.userId) return new Reply(403, 'Forbidden')
  return new Reply(200, upload.body, { 'content-type': upload.type })
}

/** Removes what the member has uploaded, but for what is still `needed`. */
export function forgetPictures(call: Call, { userId }: Member, needed: string[]): void {
  const names = needed.map(nameIn)
  for (const [name, upload] of uploads(call)) if (upload.userId === userId && !names.includes(name)) uploads(call).delete(name)
}
