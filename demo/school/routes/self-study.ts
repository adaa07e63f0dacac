/*
 * Serves the choice of an exam in self-study step by step: the tree of provinces, types and
 * groups, then the specialties of a group, then the subjects of a specialty. The tree is built
 * once on loading, as it is the same for every caller.
 */
import { groups, provinces, TREE_ROOT } from '../../data/self-study'
import { same } from '../../fields'
import { ok, type Routes } from '../../topic'
import { findMajor, majorRecord } from '../catalogue'

/** Down to the groups; their specialties are asked for one group at a time. */
const tree = provinces.map((province) => ({
  ...province,
  children: province.children.map((type) => ({ ...type, children: type.children.map(({ value, label }) => ({ value, label })) })),
}))

export const routes: Routes = {
  'GET /api-pro/school/org/zk/getMajorTree': () => ok([{ value: TREE_ROOT, label: '自学考试', children: tree }]),

  'GET /api-pro/school/org/zk/getZkSpecialty': ({ data }) => {
    // An unknown group leads to an empty list, not to a refusal.
    const group = groups.find(({ value }) => same(value, data.regionId))
    return ok(group?.specialties.map(majorRecord) ?? [])
  },

  'GET /api-pro/school/org/zk/getZkSubject': ({ data }) =>
    ok(findMajor(data.regionCategoryId)?.subjects.map(({ subjectId, subjectName }) => ({ subjectId, subjectVersionId: subjectId, subjectName })) ?? []),
}
