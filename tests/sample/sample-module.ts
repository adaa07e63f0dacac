/*
 * Registers a module whose `majors` are the rows that `getHotMajor` answers.
 */
import { useRows } from '@/page/answers'
import { registerModuleCustom } from '@/runtime'
import { getHotMajor } from '@/services/school/school-page'

export const useSampleModule = registerModuleCustom(() => ({ majors: useRows(getHotMajor, undefined, { covers: true }) }))
