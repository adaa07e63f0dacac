import type { Reply } from '@/calls/request'
import { requestShop, type ShopReply } from '@/calls/request-shop'
import { getServerUrl } from '@/calls/server'
import { storedToken } from '@/calls/tokens'
import { config } from '@/config'
import {
  downloadFile,
  httpRequest,
  installPackage,
  installPatch,
  isIos,
  log,
  modal,
  notice,
  openOutside,
  restartApp,
  storage,
  systemFacts,
  toast,
  type Progress,
} from '@/runtime'
import { useLearner } from '@/store/learner'
import { useScreen } from '@/store/screen'

/** A new version, as the school service announces it. */
export interface UpdateData {
  update?: boolean
  /** The whole app: a package on Android, the App Store's page on iOS. It goes before a patch. */
  pkgUrl?: string
  wgtUrl?: string
  /** Digest of the patch; without it nothing is installed. */
  wgtSha256?: string
  /** One digit for each level: 110 is 1.1.0. */
  versionCode?: string
  note?: string
}

export interface AppVersion {
  appVersion: string
  androidAddress: string
  iosAddress: string
  /** "true": the app can't be used without this version. */
  openUpgrade: string
}

export const getAppVersion = (): Promise<ShopReply<AppVersion>> => requestShop.get('version')

const STORE_PAGE = 'https://apps.apple.com/cn/app/id'

export const updateData = (): UpdateData => storage.get<UpdateData>('updateData') || {}

export const versionName = (versionCode = ''): string => Array.from(String(versionCode)).join('.')

/** Level by level, as numbers: 1.10.0 is newer than 1.9.0. */
export function isNewer(version: string, than: string): boolean {
  const [levels, others] = [version, than].map((text) => text.split('.').map(Number)) as [number[], number[]]
  const differing = levels.findIndex((level, index) => level !== (others[index] ?? 0))
  return differing >= 0 && levels[differing]! > (others[differing] ?? 0)
}

/** Asks the school service for a new version. Returns whether there is one that can be installed; silent when it fails. */
export async function findUpdate(): Promise<boolean> {
  const { appId, appName, appVersion, appVersionCode } = systemFacts()
  const answer = await httpRequest<Partial<Reply<UpdateData | null>>>({
    url: `${getServerUrl()}/api-pro/school/org/app/appVersion/checkUpdate`,
    header: {
      'content-type': 'application/x-www-form-urlencoded',
      Authorization: storedToken(),
      siteType: config.siteType,
    },
    data: {
      appid: appId,
      version: appVersion,
      versionCode: appVersionCode,
      name: appName,
      orgDeptId: storage.get('orgDeptId'),
      clientType: isIos() ? 0 : 1,
      siteType: config.siteType,
    },
  }).catch((error: unknown) => log.info('version check', error))
  const data = answer?.body?.data
  if (!data) return false
  useScreen().setUpdate(data.update ?? false)
  storage.set('updateData', data)
  if (!data.update || !(data.pkgUrl || data.wgtUrl)) return false
  storage.set('update', 1)
  return true
}

/** The same for the home tab, which then reminds the learner until they close the offer. */
export async function checkUpdate(): Promise<void> {
  if (await findUpdate()) useScreen().setUpdateClose(0)
}

async function hasDigest(file: Blob, digest = ''): Promise<boolean> {
  const bytes = new Uint8Array(await crypto.subtle.digest('SHA-256', await file.arrayBuffer()))
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('') === digest.toLowerCase()
}

function finishUpdate(): void {
  useScreen().setUpdate(false)
  storage.set('updateClose', 1)
  if (config.host === config.testHost) useLearner().setCurMajorId(null)
}

interface Steps {
  onProgress: (percent: number) => void
  /** The patch is here and is the announced one. */
  onVerified: () => void
  signal: AbortSignal
}

async function handOverPackage(): Promise<void> {
  notice.hide()
  try {
    await installPackage()
  } catch (reason) {
    return void modal({ title: '提示', content: String(reason), showCancel: false })
  }
  void toast('下载成功，请安装更新包')
  finishUpdate()
}

async function applyPatch(patch: Blob, digest: string | undefined, onVerified: () => void): Promise<void> {
  try {
    if (!(await hasDigest(patch, digest))) throw new Error('not the announced patch')
    onVerified()
    await installPatch(patch)
  } catch (error) {
    log.error('patch', error)
    return void toast('更新失败')
  }
  finishUpdate()
  await restartApp()
}

/** Carries the offer out. A download that fails says nothing: the learner can still close the offer. */
export async function installUpdate({ onProgress, onVerified, signal }: Steps): Promise<void> {
  const { pkgUrl, wgtUrl = '', wgtSha256 } = updateData()
  if (pkgUrl && isIos()) {
    const storeId = /id(\d+)/.exec(pkgUrl)?.[1]
    return storeId ? openOutside(STORE_PAGE + storeId) : undefined
  }
  const options = { signal, onProgress: ({ percent }: Progress) => onProgress(percent) }
  const download = await downloadFile(pkgUrl || wgtUrl, options).catch(() => null)
  if (download?.status !== 200 || signal.aborted) return
  return pkgUrl ? handOverPackage() : applyPatch(download.file, wgtSha256, onVerified)
}
