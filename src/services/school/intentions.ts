import { provinceOf } from '@/store/exam'
import { useLearner } from '@/store/learner'
import type { FavorMajor, MajorCategory } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'

export const onlyOnce = (intentions: FavorMajor[]): FavorMajor[] => uniqueBy(intentions, ({ value }) => value)

/**
 * The intentions that this school can keep, each once and in its order. A self-study specialty stays only where
 * self-study is taught, and none under the id that it has in the major tree. Without a tree nothing is known yet.
 */
export function keepIntentions(intentions: FavorMajor[], tree: MajorCategory[]): FavorMajor[] {
  if (!tree.length) return intentions
  const selfStudy = tree.filter((category) => category.code === 'zk')
  const misnamed = selfStudy.flatMap((category) => category.children ?? [])
  return onlyOnce(intentions).filter(({ value, specialtyId }) => (selfStudy.length || !specialtyId) && !misnamed.some((major) => sameId(major.value, value)))
}

export const isTaught = (tree: MajorCategory[], id: Id): boolean => tree.some(({ children }) => children?.some(({ value }) => sameId(value, id)))

/** A self-study specialty of which only the name is known, and not where it is studied. */
export const isUnplaced = ({ value, majorId, specialtyId }: FavorMajor, tree: MajorCategory[]): boolean =>
  Boolean(majorId && !specialtyId) && tree.some(({ code }) => code === 'zk') && !isTaught(tree, value)

/** Of the intentions those to show. The others stay stored, for when the learner returns to that province or school. */
export function intentionsIn(province: Id | null | undefined, tree: MajorCategory[], intentions: FavorMajor[]): FavorMajor[] {
  return intentions.filter((major) =>
    major.specialtyId ? province && sameId(provinceOf(major), province) : !tree.length || isTaught(tree, major.value) || isUnplaced(major, tree),
  )
}

/** Drops the stored intentions that the school can't keep. Stores nothing when all can stay. */
export function filterFavorMajors(): void {
  const { favorMajors, majorDicts, setFavorMajors } = useLearner()
  const kept = keepIntentions(favorMajors, majorDicts)
  if (kept.length < favorMajors.length) setFavorMajors(kept)
}
