import { storage } from '@/runtime'
import { keys } from './keys'

const origin = location.origin

const defaults = {
  ...keys,
  siteType: 0,
  /** The school this build is locked to; empty for a build that isn't locked. */
  lockOrgId: 1184 as number | '',
  /** The default API host; without a trailing "/", as all addresses here. */
  host: origin,
  /** While this is the server address, the home page says that it talks to a test service. */
  testHost: '',
  cdnUrl: origin,
  /** Static image storage of the default shortcut icons and logo. */
  imageUrl: `${origin}/static/images`,
  h5Url: origin,
  /** The privacy policy of a school that has one of its own. */
  privacyUrl: '',
  pcUrl: `${origin}/`,
  serverListUrl: `${origin}/static/tavrel.jpg`,
  noticeUrl: `${origin}/notice`,
  /** Tells a phone the address that it has on the network. */
  ipLookupUrl: origin,
  /** Where live rooms are watched on the web: those of the video cloud, and all others. */
  cloudLiveUrl: origin,
  liveUrl: origin,
  /** The customer-service chat in WeChat, and whose it is. */
  serviceChatUrl: `${origin}/chat`,
  corpId: 'ww-tavrel',
  /** The running app takes part in push messages only when its registration id is this one. */
  pushAppId: '',
}

/** Every address, key and switch. A journey, or a person at the phone's settings, lays its own over the defaults. */
export const config: typeof defaults = { ...defaults, ...(storage.get<Partial<typeof defaults>>('config') || undefined) }
