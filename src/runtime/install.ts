import { phone } from './phone'
import { standIn } from './stand-in'

/** Hands an app package to the phone's own installer. Rejects with the installer's reason when it refuses. */
export async function installPackage(): Promise<void> {
  const outcome = await standIn('installPackage', {
    title: '系统安装器',
    content: '收到一个应用安装包',
    answers: { accepted: '接受安装包', refused: '拒绝安装包' },
  })
  if (outcome === 'refused') throw '安装包无效或与系统不兼容'
}

/**
 * Lays a resource patch over the installed app; it takes effect with the next start. The patch names its version at
 * its head. One that isn't newer than the app is refused.
 */
export async function installPatch(patch: Blob): Promise<void> {
  const version = /^study-app (\d+(?:\.\d+)*)\n/.exec(await patch.slice(0, 100).text())?.[1]
  const versionCode = Number(version?.replaceAll('.', ''))
  if (!version || versionCode <= phone.versionCode) throw new Error('not a patch for this app')
  Object.assign(phone, { version, versionCode })
}
