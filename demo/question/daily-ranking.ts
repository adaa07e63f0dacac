import type { DailyPlace } from '../../src/services/question/daily-practice'
import type { Member } from '../account/members'
import { nameAt } from '../data/nicknames'

/** Who has done the daily practice of a subject on the most days. */

/** So many learners of a subject are only names. */
export const OTHERS = 128

const BEST = [33, 29, 28]
const MOST = 27
const LEAST = 7

/** From the best on. */
const daysAt = (place: number): number => BEST[place] ?? MOST - Math.floor(((MOST - LEAST + 1) * (place - BEST.length)) / (OTHERS - BEST.length))

type Entry = Omit<DailyPlace, 'ranking'>

const others = (subjectId: number): Entry[] =>
  Array.from({ length: OTHERS }, (_, place) => {
    const who = (place + subjectId * 5) % OTHERS
    return { nickName: nameAt(who), name: '', avatar: who % 7 ? `/static/images/avatars/${(who % 6) + 1}.svg` : '', day: daysAt(place) }
  })

const entryOf = ({ nickname: nickName, avatar }: Member, day: number): Entry => ({ nickName, name: '', avatar, day })

/** The reader's own place, null for a guest, and then all places. Who has as many days shares one. */
export function dailyRanking(subjectId: number, known: Map<Member, number>, reader?: Member): (DailyPlace | null)[] {
  const learners = [...known].filter(([, day]) => day > 0).map(([member, day]) => entryOf(member, day))
  const entries = [...learners, ...others(subjectId)].toSorted((one, other) => other.day - one.day)
  const placed = (entry: Entry): DailyPlace => ({ ...entry, ranking: 1 + entries.filter(({ day }) => day > entry.day).length })
  return [reader ? placed(entryOf(reader, known.get(reader) ?? 0)) : null, ...entries.map(placed)]
}
