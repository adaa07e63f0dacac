import { isIos } from './device'
import { standIn } from './stand-in'

const names: Record<string, string> = {
  CAMERA: '相机',
  RECORD_AUDIO: '麦克风',
  READ_EXTERNAL_STORAGE: '读取存储',
  WRITE_EXTERNAL_STORAGE: '写入存储',
  ACCESS_COARSE_LOCATION: '位置',
  ACCESS_FINE_LOCATION: '位置',
}

/** Returns whether all of them are granted. An iPhone asks by itself when it comes to that, so the app never does. */
export async function requestAndroidPermission(permissions: string[]): Promise<boolean> {
  if (isIos()) return true
  const wanted = permissions.map((permission) => permission.split('.').at(-1)!).map((name) => names[name] ?? name)
  const outcome = await standIn('permission', {
    title: `允许应用使用${wanted.join('、')}？`,
    answers: { granted: '允许', refused: '不允许' },
  })
  return outcome === 'granted'
}
