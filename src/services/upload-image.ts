import { choosePictures, notice, storage, toast, uploadFile } from '@/runtime'
import type { ShopReply } from './request-shop'
import { getServerUrl } from './server'
import { storedToken } from './tokens'

interface StoredPicture {
  url: string
  localPath?: string
}

interface Purpose {
  /** What the picture belongs to, such as "maintain" for a member's own or "product" for a review. */
  model: string
  pid: number
}

/** Lets the learner choose a picture and stores it with the shop service. Nothing is answered when they cancel or it fails. */
export async function uploadImageOne(purpose: Purpose): Promise<StoredPicture | undefined> {
  const [file] = await choosePictures()
  if (!file) return undefined
  notice.show('图片上传中', true)
  try {
    const { body } = await uploadFile({
      url: `${getServerUrl()}/api-shop/front/upload/image`,
      name: 'multipart',
      file,
      fields: { ...purpose },
      header: { Authorization: `Bearer ${storedToken()}`, orgId: String(storage.get('orgDeptId')) },
    })
    const { code, msg, data } = JSON.parse(body) as ShopReply<StoredPicture>
    if (code === 200) return data
    void toast(msg || '图片上传失败')
  } catch {
    void toast('图片上传失败')
  } finally {
    notice.hide()
  }
  return undefined
}
