/** What a school sells for less for a while: its courses are worth their list price until then. */
interface SalesActivity {
  id: number
  name: string
  schoolId: number
  /** Number of the banner at its head, which leads nowhere: it has no button. */
  banner: number
  courseIds: number[]
  /** Days from today until it ends. */
  day: number
}

export const salesActivities: SalesActivity[] = [
  { id: 9001, name: '取证季', schoolId: 900, banner: 12, courseIds: [160101, 160102, 150201, 150110, 160213], day: 3 },
  { id: 9002, name: '开学周', schoolId: 900, banner: 13, courseIds: [150101, 150102], day: -2 },
]
