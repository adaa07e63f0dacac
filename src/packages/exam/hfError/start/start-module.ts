import { useFrequentErrors } from '@/services/answering/frequent-errors'
import { registerModuleCustom } from '@/store/page-module'

export const useStartModule = registerModuleCustom('startModule', useFrequentErrors)
