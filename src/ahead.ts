/**
 * The start page's own script. While the app is still on its way over the line, it asks for what the first screen begins
 * with. The app takes an answer only where it asks for the very same; else it asks anew. When the app doesn't come, it says so.
 * And it brings the school's colours, from the first frame on.
 */
import { hasMoved } from './calls/server'
import { config } from './config'
import { askAhead } from './runtime/ahead'
import { deviceId, userAgent } from './runtime/device'
import { toFetch, type RequestOptions } from './runtime/http'
import { watchStart } from './runtime/start-failed'
import { storage } from './runtime/storage'
import type { Banner } from './services/school/school-page'
import type { UserInfo } from './store/records'

watchStart()

const theme = storage.get('themeName')
if (theme) document.documentElement.className = `theme-${theme}`

const BASE = import.meta.env.BASE_URL
/** The picture that the last run began with: most likely this one will too. */
const PICTURE = 'firstPicture'

const orgDeptId = storage.get('orgDeptId') || config.lockOrgId
const childOrgId = storage.get('childOrgId') || ''
const ofHome = { orgDeptId, specialtyId: storage.get('curMajorId') ?? undefined }
const open = { 'content-type': 'application/x-www-form-urlencoded', multiportType: 1, siteType: config.siteType }

const ask = (call: string, data: RequestOptions['data'], header?: RequestOptions['header']): Promise<Response> =>
  askAhead(...toFetch({ url: `${config.host}/api-pro/school/org/${call}`, data, header, timeout: 10_000 }))

function fetchPicture(href?: string): void {
  if (href) document.head.append(Object.assign(document.createElement('link'), { rel: 'preload', as: 'image', href }))
}

async function fetchFirstPicture(banners: Promise<Response>): Promise<void> {
  const known = storage.get<string>(PICTURE)
  fetchPicture(known)
  const { data } = (await (await banners).clone().json()) as { data?: Banner[] }
  const picture = data?.[0]?.blannerUrl ?? ''
  if (picture === known) return
  fetchPicture(picture)
  storage.set(PICTURE, picture)
}

function askForHome(): void {
  const userId = (storage.get<UserInfo>('userInfo') || {}).userId ?? ''
  const banners = ask('getBanner', { userId, dictCode: 1, clientType: '0', ...ofHome }, open)
  void ask('getHomeTemplate', { terminalType: '2', ...ofHome }, open)
  fetchFirstPicture(banners).catch(() => undefined)
}

function askForSchool(): void {
  const who = { orgDeptId: childOrgId || orgDeptId, childOrgId, deviceId: deviceId(), userAgent: userAgent() }
  void ask('getOrgInfo', { ...who, siteType: config.siteType })
}

// A link's query can name another school, member or exam.
if (!location.search && !hasMoved()) {
  if ([BASE, `${BASE}views/homes/home/home`].includes(location.pathname)) askForHome()
  askForSchool()
}
