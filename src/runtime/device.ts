import { watch } from 'vue'
import { toHex } from '@/utils/hex'
import { phone } from './phone'
import { storage } from './storage'

export interface SystemFacts {
  model: string
  system: string
  deviceId: string
  appId: string
  appName: string
  appVersion: string
  appVersionCode: number
}

/** Stays the same for as long as the browser keeps the app's data. */
export function deviceId(): string {
  const known = storage.get<string>('deviceId')
  if (known) return known
  const id = toHex(crypto.getRandomValues(new Uint8Array(16)))
  storage.set('deviceId', id)
  return id
}

/** Later it is the title of the page that shows. */
const appName = document.title

export const isIos = (): boolean => phone.model !== 'Android'

export function systemFacts(): SystemFacts {
  return {
    model: phone.model,
    system: isIos() ? 'iOS' : 'Android',
    deviceId: deviceId(),
    appId: 'study-app',
    appName,
    appVersion: phone.version,
    appVersionCode: phone.versionCode,
  }
}

export const userAgent = (): string => navigator.userAgent

export type NetworkType = 'wifi' | '4g' | 'none'

const currentNetwork = (): NetworkType => (navigator.onLine ? phone.network : 'none')

export const networkType = (): Promise<NetworkType> => Promise.resolve(currentNetwork())

/** Without a network nothing leaves the phone. With one it may still fail. */
export const isOffline = (): boolean => currentNetwork() === 'none'

/** Returns the way to stop listening. */
export function onNetworkChange(listener: (type: NetworkType) => void): () => void {
  const tell = (): void => void networkType().then(listener)
  addEventListener('online', tell)
  addEventListener('offline', tell)
  const unwatch = watch(() => phone.network, tell)
  return () => {
    removeEventListener('online', tell)
    removeEventListener('offline', tell)
    unwatch()
  }
}
