/*
 * Offers the provinces to choose from, along with the one where the phone is, starting from a
 * default name. Location and list load independently.
 */
import { computed, ref, shallowRef } from 'vue'
import { findProvince, locateProvince, zKGetMajorTree, type ZkProvince } from '@/services/school/area'
import { registerModuleCustom } from '@/store/page-module'
import type { Area } from '@/store/records'

export const useAreaModule = registerModuleCustom(
  'areaModule',
  () => {
    const located = ref('湖南')
    const zkList = shallowRef<ZkProvince[]>([])
    const state = ref<'loading' | 'failed' | 'done'>('loading')
    // The value stays null until the list holds a province of that name; whichever arrives last
    // completes it.
    const area = computed<Area>(() => ({
      label: located.value,
      value: findProvince(zkList.value, located.value)?.value ?? null,
    }))

    /** The provinces are there to choose from, whether or not the phone knows where it is. */
    async function loadData(): Promise<void> {
      // Not awaited, so a slow location doesn't delay the list.
      void locateProvince().then((name) => (located.value = name ?? located.value))
      state.value = 'loading'
      const provinces = await zKGetMajorTree({ quiet: true })
      if (provinces) zkList.value = provinces
      state.value = provinces ? 'done' : 'failed'
    }

    return { area, zkList, state, loadData }
  },
)
