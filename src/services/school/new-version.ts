import { endpoint, getServerUrl, readReply, requestShop, storedToken, type Reply } from '@/calls'
import { config } from '@/config'
import { httpRequest, isIos, log, storage, systemFacts } from '@/runtime'
import { useScreen } from '@/store/screen'

/** A new version, as the school service announces it. */
export interface UpdateData {
  update?: boolean
  /** The whole app: a package on Android, the App Store's page on iOS. It goes before a patch. */
  pkgUrl?: string
  wgtUrl?: string
  /** Digest of the patch, which may then lie on any server. */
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

/** What the school calls its app. */
export const getAppInfo = endpoint<{ appName?: string; appIcon?: string }>('GET', '/api-pro/school/org/app/info')

export const getAppVersion = (): Promise<AppVersion> => requestShop.get('version')

export const updateData = (): UpdateData => storage.get<UpdateData>('updateData') || {}

export const fileOf = ({ pkgUrl, wgtUrl }: UpdateData): string => pkgUrl || wgtUrl || ''

/** The last update that the phone couldn't install. */
const FAILED = 'failedUpdate'
const nameOf = (update: UpdateData): string => `${update.versionCode} ${fileOf(update)}`
export const noteFailed = (): void => storage.set(FAILED, nameOf(updateData()))

export const versionName = (versionCode = ''): string => Array.from(String(versionCode)).join('.')

/** Level by level, as numbers: 1.10.0 is newer than 1.9.0. */
export function isNewer(version: string, than: string): boolean {
  const [levels, others] = [version, than].map((text) => text.split('.').map(Number)) as [number[], number[]]
  const differing = levels.findIndex((level, index) => level !== (others[index] ?? 0))
  return differing >= 0 && levels[differing]! > (others[differing] ?? 0)
}

/** Asks the school service for a new version. Returns whether there is one that can be installed, and nothing while nobody can tell. */
export async function findUpdate(): Promise<boolean | undefined> {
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
  const body = readReply<Partial<Reply<UpdateData | null>>>(answer?.body)
  const data = body.data ?? (body.code === 200 && {})
  if (!data) return undefined
  useScreen().setUpdate(data.update ?? false)
  storage.set('updateData', data)
  if (!data.update || !fileOf(data)) return false
  storage.set('update', 1)
  return true
}

/** The same for the home tab, which then reminds the learner until they close the offer. What can't be installed is offered only to who looks for it. */
export async function checkUpdate(): Promise<void> {
  if ((await findUpdate()) && storage.get(FAILED) !== nameOf(updateData())) useScreen().setUpdateClose(0)
}
