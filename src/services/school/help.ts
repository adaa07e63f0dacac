import { endpoint, type Params } from '@/calls'
import type { Id } from '@/utils/ids'

export interface HelpQuestion {
  helpId: Id
  helpTypeId: Id
  title: string
  /** The answer, as HTML; lists come without. */
  remark?: string | null
}

export interface HelpType {
  helpTypeId: Id
  typeName: string
  typePic?: string
  orgHelpList: HelpQuestion[]
}

/** What the app shows: other kinds of help are for the school's web site. */
export const helpShown = (): Params => ({ helpTypeShow: 2 })

export const getHelpTypes = endpoint<HelpType[]>('GET', '/api-pro/school/org/help/list', { reads: { orgHelpList: 'list' } })
export const getHotHelp = endpoint<HelpQuestion[]>('GET', '/api-pro/school/org/help/hotList')
export const getHelp = endpoint<HelpQuestion | null>('GET', '/api-pro/school/org/help/selectByHelpId')
