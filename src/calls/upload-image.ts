import { choosePictures, notice, storage, toast, uploadFile } from '@/runtime'
import { useSession } from '@/store/session'
import { begunBy } from './begun-by'
import { readReply } from './reads'
import { isLoginCode } from './refusals'
import type { ShopReply } from './request-shop'
import { getServerUrl } from './server'
import { withToken } from './with-token'

interface StoredPicture {
  url: string
  localPath?: string
}

interface Purpose {
  /** What the picture belongs to, such as "maintain" for a member's own or "product" for a review. */
  model: string
  pid: number
}

interface Upload {
  path: string
  /** The form's field for the picture, and the others. */
  name: string
  fields: Record<string, string | number>
}

/** Stores a picture with one of the services. Nothing is answered when it fails, which its member is told. */
async function store<Stored>(file: File, { path, name, fields }: Upload, decode = (body: string) => body): Promise<Stored | undefined> {
  const isTheirs = begunBy()

  async function send(token: string): Promise<ShopReply<Stored>> {
    const header = { Authorization: `Bearer ${token}`, orgId: String(storage.get('orgDeptId')) }
    const { body } = await uploadFile({ url: getServerUrl() + path, name, file, fields, header })
    return readReply(JSON.parse(decode(body)))
  }

  try {
    const { answer } = await withToken(isTheirs, send, ({ code }) => isLoginCode(code))
    // Who has stored it may answer nothing but where.
    const { code = 200, msg, data } = answer
    if (code === 200 && data) return data
    void toast(msg || '图片上传失败')
  } catch {
    if (isTheirs()) void toast('图片上传失败')
  }
  return undefined
}

/** Stores a picture with the shop service. Nothing is answered when that fails. */
export const uploadImage = (file: File, purpose: Purpose): Promise<StoredPicture | undefined> =>
  notice.during(store<StoredPicture>(file, { path: '/api-shop/front/upload/image', name: 'multipart', fields: { ...purpose } }), '图片上传中')

/** Lets the learner choose it, too. Nothing is answered either when they cancel. */
export async function uploadImageOne(purpose: Purpose): Promise<StoredPicture | undefined> {
  const [file] = await choosePictures()
  return file && uploadImage(file, purpose)
}

/** Stores a picture with the school service, which answers its address. The learner can go on meanwhile. */
export async function uploadIcon(file: File): Promise<string | undefined> {
  const hideNotice = notice.show('图片上传中')
  const fields = { userId: useSession().uid }
  return store<string>(file, { path: '/api-pro/common/uploadIcon', name: 'file', fields }, decodeURIComponent).finally(hideNotice)
}
