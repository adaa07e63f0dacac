import { shopRows } from '@/calls'
import { storage, type Position } from '@/runtime'
import type { Id } from '@/utils/ids'

/** Where an order can be picked up. */
export interface PickupStore {
  id: Id
  name: string
  image: string
  phone: string
  address: string
  detailedAddress: string
  latitude: number | string
  longitude: number | string
  /** From when to when it is open, joined by a comma. */
  dayTime?: string
  /** In metres; 0 or nothing while the shop doesn't know where the learner is. */
  distance?: number | string
}

/** The nearest first to the `latitude` and `longitude` of `keptPlace()`. */
export const storeListApi = shopRows<PickupStore>('store/storeListApi')

const KEYS = { latitude: 'user_latitude', longitude: 'user_longitude' }

/** Where the learner was when the phone last told, for stores by their distance; empty texts while it never has. */
export function keptPlace(): Position | Record<keyof Position, ''> {
  const [latitude, longitude] = [KEYS.latitude, KEYS.longitude].map((key) => Number(storage.get(key)))
  return latitude && longitude ? { latitude, longitude } : { latitude: '', longitude: '' }
}

export function keepPlace({ latitude, longitude }: Position): void {
  storage.set(KEYS.latitude, latitude)
  storage.set(KEYS.longitude, longitude)
}
