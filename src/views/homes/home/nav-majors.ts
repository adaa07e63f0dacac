import { intentionsIn, majorIdOf } from '@/services/school/majors'
import type { Area, FavorMajor, MajorCategory, ZkSpecialty } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'

const TABS = 10

export interface LearnerContext {
  favorMajors: FavorMajor[]
  majorDicts: MajorCategory[]
  adress: Area | ''
  curMajorId: Id | null
  isZk: boolean
  zkMajorData: Partial<ZkSpecialty>
}

/** The major tabs: the learner's exam intentions, filled up with the school's majors, the current one first. */
export function navMajors(context: LearnerContext): FavorMajor[] {
  const { majorDicts, curMajorId, isZk, zkMajorData } = context
  const offered: FavorMajor[] = majorDicts.filter(({ code }) => code !== 'zk' && code !== 'gx').flatMap((category) => category.children ?? [])
  const intentions = intentionsIn(context, context.favorMajors)
  const isCurrent = (major: FavorMajor): boolean => sameId(majorIdOf(major), curMajorId)
  const wanted = intentions.length ? intentions : offered.filter(isCurrent)
  const tabs = uniqueBy([...wanted, ...offered], (major) => major.value).slice(0, Math.max(TABS, wanted.length))

  const current = tabs.findLastIndex(isCurrent)
  if (current > 0) tabs.unshift(...tabs.splice(current, 1))
  if (isZk && !tabs[0]?.specialtyId && zkMajorData.specialtyId) tabs.unshift(zkMajorData as ZkSpecialty)
  return uniqueBy(tabs, (major) => major.label)
}
