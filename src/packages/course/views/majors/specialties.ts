import { computed, ref, watch } from 'vue'
import { endpoint, type Flags, type Params } from '@/calls'
import { useRows, type Loaded } from '@/page'
import { zKGetMajorTree, type ZkGroup } from '@/services/school/area'
import { findProvince, firstProvince } from '@/services/school/own-province'
import { useLearner } from '@/store/learner'
import type { ZkSpecialty } from '@/store/records'
import { sameId } from '@/utils/ids'
import { rowsIn } from '@/utils/records'

interface FilledGroup extends ZkGroup {
  children: ZkSpecialty[]
}

const zKGetZkSpecialty = endpoint<ZkSpecialty[]>('GET', '/api-pro/school/org/zk/getZkSpecialty')

/** The self-study specialties of the province that the learner looks at, by type and group. */
export function useSpecialties() {
  const learner = useLearner()
  const provinces = useRows(zKGetMajorTree, () => (learner.isHasZk ? {} : undefined))
  const province = computed(() => provinces.rows.findLast(({ value }) => learner.adress && sameId(value, learner.adress.value)))

  /** Nobody has looked anywhere yet, or only the name of that place is known. */
  async function lookAround(): Promise<void> {
    const label = learner.adress ? learner.adress.label : await firstProvince()
    const found = label && findProvince(provinces.rows, label)
    if (found && !(learner.adress && learner.adress.value)) learner.setAdress({ label, value: found.value })
  }
  watch(
    () => provinces.rows.length && !(learner.adress && learner.adress.value),
    (isNeeded) => void (isNeeded && lookAround()),
    { immediate: true },
  )

  const zkTypeList = computed(() => province.value?.children ?? [])
  /** Index of the chosen type. */
  const zkNavActive = ref(0)
  watch(province, () => (zkNavActive.value = 0))
  const groups = computed(() => zkTypeList.value[zkNavActive.value]?.children ?? [])

  /** All groups, or none. */
  async function fillGroups(_: Params, flags: Flags): Promise<FilledGroup[]> {
    const adress = province.value?.value
    const filled: FilledGroup[] = []
    for (const group of groups.value) {
      const rows = await zKGetZkSpecialty({ regionId: group.value }, flags)
      const children = (rowsIn(rows) ?? []).map((row) => ({ ...row, value: row.majorId, label: row.majorName, adress }))
      filled.push({ ...group, children })
    }
    return filled
  }
  const zkMajorList = useRows(fillGroups, () => (groups.value.length ? { groups: groups.value.map(({ value }) => value) } : undefined))

  return {
    zkTypeList,
    zkNavActive,
    zkMajorList,
    /** What stands in for them. */
    specialtyAnswer: computed<Loaded>(() => (groups.value.length ? zkMajorList : provinces)),
  }
}
