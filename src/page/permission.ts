import { isIos, modal, requestAndroidPermission, toast } from '@/runtime'

const CAMERA = 'android.permission.CAMERA'

/** Tells the learner what the app needs on their phone, then asks for it. On an iPhone neither is needed. */
export async function askPermission(reason: string, permissions = [CAMERA]): Promise<boolean> {
  if (isIos()) return true
  const agreed = await modal({ title: '温馨提示', content: reason, confirmText: '是', cancelText: '否' })
  if (!agreed) return false
  const granted = await requestAndroidPermission(permissions)
  if (!granted) void toast('没有获得权限')
  return granted
}
