/*
 * Merges the learner's own majors with those the school offers into one list without repeats.
 */
import { intentionsIn } from '@/services/school/intentions'
import type { FavorMajor, MajorCategory } from '@/store/records'
import type { Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'

const TABS = 10

export interface LearnerContext {
  favorMajors: FavorMajor[]
  majorDicts: MajorCategory[]
  curMajor: Partial<FavorMajor>
  province?: Id
}

/** The major tabs: the current one first, then the learner's exam intentions, filled up with the school's majors. */
export function navMajors({ majorDicts, favorMajors, curMajor, province }: LearnerContext): FavorMajor[] {
  // Majors under these two codes can still become tabs as the learner's own.
  const offered: FavorMajor[] = majorDicts.filter(({ code }) => code !== 'zk' && code !== 'gx').flatMap((category) => category.children ?? [])
  const own = curMajor.value ? [curMajor as FavorMajor, ...favorMajors] : favorMajors
  const wanted = intentionsIn(province, majorDicts, own)
  // Wanted majors are never cut: twelve of them give a limit of twelve, three leave it at ten.
  const tabs = uniqueBy([...wanted, ...offered], (major) => major.value).slice(0, Math.max(TABS, wanted.length))
  // This runs after the cut, so majors that share a label can leave fewer than ten tabs.
  return uniqueBy(tabs, (major) => major.label)
}
