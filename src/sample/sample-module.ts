/*
 * Keeps major names in a module's store, which `loadMajors` fills from the service's records.
 */
import { ref } from 'vue'
import { endpoint } from '@/services/request'
import { registerModuleCustom } from '@/store/page-module'

const getHotMajor = endpoint<{ majorName: string }[]>('GET', '/api-pro/school/org/getHotMajor')

export const useSampleModule = registerModuleCustom('sampleModule', () => {
  const majors = ref<string[]>([])

  async function loadMajors(): Promise<void> {
    const { code, data } = await getHotMajor()
    // With another code the former names stay.
    if (code === 200) majors.value = data.map((major) => major.majorName)
  }

  return { majors, loadMajors }
})
