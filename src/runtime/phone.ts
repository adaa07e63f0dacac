import { reactive, watch } from 'vue'
import { storage } from './storage'

export const models = ['Android', 'iPhone', 'iPad'] as const

/** What the phone is and has, and how its stand-ins behave. A person changes it in the running app, a journey beforehand. */
export interface PhoneSettings {
  model: (typeof models)[number]
  network: 'wifi' | '4g' | 'none'
  /** Version and version code of the installed app. */
  version: string
  versionCode: number
  statusBarHeight: number
  hasWechat: boolean
  /** Push messages show. */
  hasPush: boolean
  /** Native plugins by name; one that isn't named is missing. */
  plugins: Record<string, boolean>
  /** What a stand-in answers without asking, by its name; without an entry it asks the person. */
  outcomes: Record<string, string>
  /** Arguments that another app hands over, read at each show. */
  launchArguments: string
}

const KEY = 'phone'

const defaults: PhoneSettings = {
  model: models.find((model) => navigator.userAgent.includes(model)) ?? 'Android',
  network: 'wifi',
  version: '1.0.0',
  versionCode: 100,
  statusBarHeight: 0,
  hasWechat: true,
  hasPush: true,
  plugins: { 'dh-livePlayer': false, 'HD-CCView-CCDownload': true },
  outcomes: {},
  launchArguments: '',
}

const stored = storage.get<Partial<PhoneSettings>>(KEY) || {}

export const phone: PhoneSettings = reactive({ ...defaults, ...stored, plugins: { ...defaults.plugins, ...stored.plugins } })

// At once: an installation is followed by a restart.
watch(phone, () => storage.set(KEY, phone), { deep: true, flush: 'sync' })
