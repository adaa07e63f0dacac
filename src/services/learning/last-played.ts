import { endpoint, orNothing } from '@/calls'
import { storage, type PagePath, type QueryInput } from '@/runtime'
import { useLearner } from '@/store/learner'
import type { RecordInfo } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { isRecord } from '@/utils/records'
import { newest } from '@/utils/time'

const getLastVideoLog = newest(endpoint<RecordInfo | null>('GET', '/api-pro/school/member/getLastVideoLog'))

/** 1 on the phone: the learner has closed the card of the record that it keeps. */
const CLOSED = 'clickClose'

/** The learner has closed the card, and nothing tells yet that they have watched something else. */
export const isRecordClosed = (): boolean => Number(storage.get(CLOSED)) === 1 && Boolean(storage.get('recordInfo'))

function isKnown({ courseId, playTime }: RecordInfo): boolean {
  const known = storage.get<RecordInfo>('recordInfo') || undefined
  return sameId(known?.courseId, courseId) && sameId(known?.playTime, playTime)
}

/**
 * What the member has watched last, for the home tab's card and the study tab's bar: ask at each show, and again once the
 * service has heard of what was watched. A card that was closed stays closed until something else was watched.
 */
export async function loadRecord(): Promise<void> {
  const session = useSession()
  const userId = session.uid
  if (!session.isLogin) return
  const record = await getLastVideoLog({ userId }, { quiet: true }).catch(orNothing)
  if (!isRecord(record) || !sameId(userId, session.uid)) return
  if (isKnown(record) && isRecordClosed()) return
  storage.set(CLOSED, 0)
  useLearner().setRecord(record)
}

/** Where the member goes on with it. A course that they have only tried is sold there. */
export function placeOf({ courseId, mealId, goodsId, isAudition }: RecordInfo): [to: PagePath, query: QueryInput] {
  const page = Number(isAudition) === 1 ? 'courseInfo/courseInfo' : 'coursePlay/coursePlay'
  return [`/packages/course/views/${page}`, { id: courseId, mealId: mealId ?? '', goodsId: goodsId ?? '' }]
}

export function closeRecord(): void {
  storage.set(CLOSED, 1)
  useLearner().closeRecord()
}
