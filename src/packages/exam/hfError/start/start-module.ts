/*
 * Registers what useFrequentErrors returns as a page module, adding nothing.
 */
import { useFrequentErrors } from '@/services/question/frequent-errors'
import { registerModuleCustom } from '@/store/page-module'

export const useStartModule = registerModuleCustom('startModule', useFrequentErrors)
