import { storage, type Position } from '@/runtime'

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
