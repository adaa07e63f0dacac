import { endpoint, type Flags, type Params } from '@/calls'
import { useAnswer, type Options } from '@/page'
import type { Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'

/** A short paper for each subject and day. Whoever has done it has clocked in for that day. */

export interface ClockDay {
  /** Such as "2027-01-05". */
  day: string
  /** 1: the learner has clocked in. */
  isClock: number
}

/** Of a learner among all who practise a subject daily. */
export interface DailyPlace {
  ranking: number
  /** A picture; empty for none. */
  avatar: string
  nickName: string
  name: string
  /** On how many days they have clocked in. */
  day: number
}

export interface DailyRanking {
  /** A guest has none. */
  own?: DailyPlace
  places: DailyPlace[]
}

/** The newest day first. */
export const getClockList = endpoint<ClockDay[]>('GET', '/api-pro/exam/everyday/getClockList/:subjectId', { reads: { isClock: 'number' } })

/** The id of the day's paper. */
export const getEveryDayQuestionList = endpoint<Id>('POST', '/api-pro/exam/everyday/getEveryDayQuestionList')

const getPlaces = endpoint<(DailyPlace | null)[] | null>('GET', '/api-pro/exam/everyday/getTopList/:subjectId')

async function getTopList(params: Params, flags: Flags): Promise<DailyRanking> {
  const rows = await getPlaces(params, flags)
  const [own, ...places] = Array.isArray(rows) ? rows : []
  return { own: own ?? undefined, places: rowsIn(places) as DailyPlace[] }
}

export const useDailyRanking = (subjectId: () => Id | null | undefined, options?: Options) =>
  useAnswer(getTopList, () => (subjectId() ? { subjectId: subjectId() } : undefined), options)
