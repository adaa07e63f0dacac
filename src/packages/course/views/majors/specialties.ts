import { computed, ref, watch, watchEffect } from 'vue'
import { endpoint, type Flags, type Params } from '@/calls'
import { useRows, type Loaded } from '@/page'
import { getMember } from '@/services/account/session'
import { zKGetMajorTree, type ZkGroup } from '@/services/school/area'
import { updateMemberMajor } from '@/services/school/majors'
import { findProvince, firstProvince } from '@/services/school/own-province'
import { examOf } from '@/store/exam'
import { useLearner } from '@/store/learner'
import type { FavorMajor, ZkSpecialty } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId } from '@/utils/ids'
import { rowsIn } from '@/utils/records'

interface FilledGroup extends ZkGroup {
  children: ZkSpecialty[]
}

const zKGetZkSpecialty = endpoint<ZkSpecialty[]>('GET', '/api-pro/school/org/zk/getZkSpecialty')

/** Of a specialty that the service has only named it tells the rest with the member, once that is what they prepare for. */
export async function recordOf({ value }: FavorMajor): Promise<FavorMajor> {
  await updateMemberMajor({ userId: useSession().uid, majorId: value })
  const own = examOf(await getMember())
  if (!own?.specialtyId || !sameId(own.value, value)) throw '专业信息加载失败，请重试'
  return own
}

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
  watchEffect(() => {
    if (provinces.rows.length && !(learner.adress && learner.adress.value)) void lookAround()
  })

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
