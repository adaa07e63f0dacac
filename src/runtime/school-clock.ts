import { shallowRef } from 'vue'
import { storage } from './storage'

const KEY = 'schoolAhead'

/** How far the school's clock is ahead of the phone's, in ms. Without a network the last known difference holds. */
const ahead = shallowRef(storage.get<number>(KEY) || 0)
/** The latest time that the school has told: an answer with an earlier one was kept somewhere on its way. */
let latest = 0
/** When that was, by the browser's own count, which no setting of the phone's clock takes back. */
let heardAt = 0

/** What time it is at the school, in ms, whatever the phone believes. It can be watched for a change of that belief. */
export const schoolNow = (): number => Math.max(Date.now() + ahead.value, latest && latest + performance.now() - heardAt)

/** Learns it from the header `Date` of an answer, which tells whole seconds. `asked`: when the call went out, by the phone's clock. */
export function hearTime(date: string | null, asked: number): void {
  const told = Date.parse(date ?? '')
  if (!(told > latest)) return
  latest = told
  heardAt = performance.now()
  const least = told - Date.now()
  const most = told + 1000 - asked
  if (least <= ahead.value && ahead.value <= most) return
  ahead.value = Math.round((least + most) / 2)
  storage.set(KEY, ahead.value)
}
