import { ref, shallowRef } from 'vue'
import { endpoint, type Reply } from '@/calls/request'
import { reasonOf } from '@/page/answers'
import { zKGetMajorTree, type ZkGroup, type ZkProvince, type ZkType } from '@/services/school/area'
import { findProvince, locateProvince } from '@/services/school/own-province'
import { useLearner } from '@/store/learner'
import type { ZkSpecialty } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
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
  const specialtyState = ref<'loading' | 'failed' | 'done'>('loading')
  /** Why they have failed, in the service's words. */
  const specialtyReason = ref('')
  let shownProvince: Id | undefined

  function fail(reply: Reply): 'failed' {
    specialtyReason.value = reasonOf(reply)
    return 'failed'
  }

  /** All of them, or "failed". */
  const fillGroups = newest(async (groups: ZkGroup[]): Promise<FilledGroup[] | 'failed'> => {
    const filled: FilledGroup[] = []
    for (const group of groups) {
      const reply = await zKGetZkSpecialty({ regionId: group.value })
      const adress = (learner.adress && learner.adress.value) || undefined
      const rows = reply.code === 200 && rowsIn(reply.data)
      if (!rows) return fail(reply)
      filled.push({ ...group, children: rows.map((row) => ({ ...row, value: row.majorId, label: row.majorName, adress })) })
    }
    return filled
  })

  async function showType(index: number): Promise<void> {
    if (index !== zkNavActive.value) zkMajorList.value = []
    zkNavActive.value = index
    specialtyState.value = 'loading'
    const groups = await fillGroups(zkTypeList.value[index]?.children ?? [])
    if (!groups) return
    if (groups !== 'failed') zkMajorList.value = groups
    specialtyState.value = groups === 'failed' ? 'failed' : 'done'
  }

  /** The learner's province in the tree; the located one, when none has been chosen. "failed" when the tree didn't come. */
  async function findOwnProvince(): Promise<ZkProvince | 'failed' | undefined> {
    const located = learner.adress ? '' : await locateProvince()
    if (located === undefined) return undefined
    const reply = await zKGetMajorTree({}, { quiet: true })
    if (reply.code !== 200) return fail(reply)
    const { label = located, value = null } = learner.adress || {}
    if (value) return reply.data.findLast((province) => sameId(province.value, value))
    const province = findProvince(reply.data, label)
    if (province) learner.setAdress({ label, value: province.value })
    return province
  }

  async function loadSpecialties(): Promise<void> {
    specialtyState.value = 'loading'
    const province = await findOwnProvince()
    if (typeof province !== 'object') return void (specialtyState.value = province ?? 'done')
    if (!sameId(province.value, shownProvince)) zkMajorList.value = []
    shownProvince = province.value
    zkTypeList.value = province.children ?? []
    await showType(0)
  }

  return { zkTypeList, zkNavActive, zkMajorList, specialtyState, specialtyReason, showType, loadSpecialties }
}
