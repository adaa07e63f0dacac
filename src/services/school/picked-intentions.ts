import { change, endpoint, orNothing, type Flags } from '@/calls'
import { useLearner } from '@/store/learner'
import type { FavorMajor } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { isTaught, onlyOnce } from './intentions'

/** Of a self-study specialty the service may tell no more than these. */
export const getFavorMajors = endpoint<{ majorId: Id; majorName: string }[]>('GET', '/api-pro/school/member/major/list', { reads: {} })
const saveFavorMajors = change('POST', '/api-pro/school/member/choseMultIntentionMajor', { repeats: true })

export const without = (intentions: FavorMajor[], one: FavorMajor): FavorMajor[] => intentions.filter(({ value }) => !sameId(value, one.value))

/** They belong to whoever is signed in, or to the next who signs in. What a former member has picked stays theirs. */
function keep(intentions: FavorMajor[]): void {
  const memberId = useSession().studentId || undefined
  useLearner().setFavorMajors(intentions.map((major) => ({ memberId, ...major })))
}

let edited: Promise<unknown> = Promise.resolve()

/**
 * The list as the service has it, with what was picked here and is news there: another phone may have changed it. An `edit` is
 * kept once the service has taken it. One after the other, so that each begins with what those before it have left.
 */
export function editIntentions(edit?: (intentions: FavorMajor[]) => FavorMajor[], given: Flags = {}): Promise<void> {
  const userId = useSession().uid
  const flags = { ...given, memberId: userId }
  const learner = useLearner()
  // The service would refuse the whole list for a major of another school.
  const untold = (): FavorMajor[] =>
    learner.favorMajors.filter(
      ({ isUntold, specialtyId, value }) => isUntold && (specialtyId || !learner.majorDicts.length || isTaught(learner.majorDicts, value)),
    )
  const job = async (): Promise<void> => {
    const rows = (userId && (await getFavorMajors({ userId }, flags))) || []
    const listed = rows.map((row): FavorMajor => ({ ...row, value: row.majorId, label: row.majorName }))
    const known = onlyOnce([...untold(), ...(listed.length ? listed : learner.favorMajors)])
    const next = edit ? edit(known) : known
    // Only an edit waits for the service.
    if (!edit || !userId) keep(next)
    if (!userId) return
    const news = untold()
    if (edit || news.length) await saveFavorMajors({ userId, majorIds: next.map(({ value }) => value) }, flags)
    const pickedSince = untold().filter((major) => !news.includes(major))
    keep(onlyOnce([...pickedSince, ...next.map((major) => ({ ...major, isUntold: undefined }))]))
  }
  const done = edited.then(job)
  edited = done.catch(() => undefined)
  return done
}

/** What a member has picked here reaches the service, and what they have picked elsewhere comes here. */
export function renewIntentions(): void {
  if (useSession().isLogin) void editIntentions(undefined, { quiet: true }).catch(orNothing)
}

/** It is theirs at once, and the first of them. */
export function pickIntention(major: FavorMajor): void {
  keep([{ ...major, isUntold: true }, ...without(useLearner().favorMajors, major)])
  renewIntentions()
}
