/** "1" is a seckill, "2" a bargain, "3" a group purchase. */
export type ActivityType = '1' | '2' | '3'

export interface Activity {
  type: ActivityType
  id: number
  /** Missing: it runs today. */
  when?: 'coming' | 'over'
  soldOut?: true
  /** Only for who follows the school's official account. */
  forFollowers?: true
  /** In a group; missing: three. */
  people?: number
}

export const activityNames: Record<ActivityType, string> = { 1: '秒杀', 2: '砍价', 3: '拼团' }

/** What each kind asks of the usual price. */
export const shares: Record<ActivityType, number> = { 1: 0.6, 2: 0.4, 3: 0.8 }

/** The first has what today is sold out, the second what is over. */
const odd: Activity[][] = [
  [{ type: '1', id: 3300, soldOut: true }, { type: '2', id: 4300, soldOut: true }, { type: '3', id: 5300, soldOut: true }],
  [{ type: '2', id: 4301, when: 'over' }],
]

/** Of the books of former papers: nobody can join them today, so only the lists of activities have them. */
export const closedActivities = (index: number): Activity[] => [
  { type: '1', id: 3100 + index, when: 'coming' },
  { type: '1', id: 3200 + index, when: 'over' },
  ...(odd[index] ?? []),
]

/** Courses whose price can be bargained down. */
const courses = [
  110153, 110154, 110246, 110247, 110353, 110354, 110453, 110454, 110553, 110554, 120146, 120147, 120239, 120240, 120346, 120347, 120446, 120447,
]

/** An item that somebody bargains for, with the cuts that were made, their own first, and whether they have cancelled it. */
export type FormerBargain = [bargainId: number, cuts: number, isCancelled?: true]

/** In all states. */
export const everyBargain: FormerBargain[] = [
  // The lowest price: to be ordered, to be paid, paid.
  [2_140_139, 5], [401, 5], [402, 5],
  // Not yet cut, cancelled, sold out, over.
  [2_140_140, 0], [2_140_246, 2, true], [4300, 3], [4301, 3],
  ...courses.map((courseId, index): FormerBargain => [2_000_000 + courseId, 1 + (index % 4)]),
]
