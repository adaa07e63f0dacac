/** "1" is a seckill, "2" a bargain, "3" a group purchase. */
export type ActivityType = '1' | '2' | '3'

export interface Activity {
  type: ActivityType
  id: number
}

/** What each kind asks of the usual price. */
export const shares: Record<ActivityType, number> = { 1: 0.6, 2: 0.4, 3: 0.8 }
