import { useRows } from '@/page/answers'
import { getHotMajor } from '@/services/school/school-page'
import { registerModuleCustom } from '@/store/page-module'

export const useSampleModule = registerModuleCustom('sampleModule', () => ({ majors: useRows(getHotMajor, undefined, { covers: true }) }))
