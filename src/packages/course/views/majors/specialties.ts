import { ref, shallowRef } from 'vue'
import { findProvince, locateProvince, zKGetMajorTree, type ZkGroup, type ZkProvince, type ZkType } from '@/services/area'
import { endpoint } from '@/services/request'
import { useLearner } from '@/store/learner'
import type { ZkSpecialty } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { newest } from '@/utils/time'

interface FilledGroup extends ZkGroup {
  children: ZkSpecialty[]
}

const zKGetZkSpecialty = endpoint<ZkSpecialty[]>('GET', '/api-pro/school/org/zk/getZkSpecialty', { quiet: true })

/** The self-study specialties of the learner's province, by type and group. */
export function useSpecialties() {
  const learner = useLearner()
  const zkTypeList = shallowRef<ZkType[]>([])
  /** Index of the chosen type. */
  const zkNavActive = ref(0)
  /** Its groups, once all of them are there. */
  const zkMajorList = shallowRef<FilledGroup[]>([])
  const isLoading = ref(false)
  let shownProvince: Id | undefined

  const fillGroups = newest(async (groups: ZkGroup[]): Promise<FilledGroup[]> => {
    const filled: FilledGroup[] = []
    for (const group of groups) {
      const { code, data } = await zKGetZkSpecialty({ regionId: group.value })
      const adress = (learner.adress && learner.adress.value) || undefined
      const rows = (code === 200 && data) || []
      filled.push({ ...group, children: rows.map((row) => ({ ...row, value: row.majorId, label: row.majorName, adress })) })
    }
    return filled
  })

  async function showType(index: number): Promise<void> {
    if (index !== zkNavActive.value) zkMajorList.value = []
    zkNavActive.value = index
    isLoading.value = true
    const groups = await fillGroups(zkTypeList.value[index]?.children ?? [])
    if (!groups) return
    zkMajorList.value = groups
    isLoading.value = false
  }

  /** The learner's province in the tree; the located one, when none has been chosen. */
  async function findOwnProvince(): Promise<ZkProvince | undefined> {
    const located = learner.adress ? '' : await locateProvince()
    const provinces = located !== undefined && (await zKGetMajorTree({ quiet: true }))
    if (!provinces) return undefined
    const { label = located, value = null } = learner.adress || {}
    if (value) return provinces.findLast((province) => sameId(province.value, value))
    const province = findProvince(provinces, label)
    if (province) learner.setAdress({ label, value: province.value })
    return province
  }

  async function loadSpecialties(): Promise<void> {
    isLoading.value = true
    const province = await findOwnProvince()
    if (!province) return void (isLoading.value = false)
    if (!sameId(province.value, shownProvince)) zkMajorList.value = []
    shownProvince = province.value
    zkTypeList.value = province.children ?? []
    await showType(0)
  }

  return { zkTypeList, zkNavActive, zkMajorList, isLoading, showType, loadSpecialties }
}
