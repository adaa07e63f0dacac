import { endpoint } from '@/calls'
import type { Id } from '@/utils/ids'
import { fieldsIn, type FormField, type FormValues } from './forms'

export const MATERIALS_CHANGED = 'materialsChanged'

/** A form that a contract asks for, and what has become of it. */
export interface MaterialItem {
  /** The form's document. */
  content: string
  /** What has been saved. */
  formData: FormValues | null
  /** The record of what has been saved. */
  mid?: Id | null
  /** The contract. */
  cid: Id
  pid?: Id | null
  /** The form. */
  fid: Id
  pname: string
  /** One of `MATERIAL`; other values are drafts. */
  status: number | null
  /** Why it was refused, as HTML. */
  reject?: string | null
}

export const MATERIAL = { asked: 0, granted: 1, refused: 2 } as const

const stateTexts: Record<number, string> = { [MATERIAL.asked]: '待审核', [MATERIAL.granted]: '通过', [MATERIAL.refused]: '拒绝' }

export const materialStateText = (status: MaterialItem['status']): string =>
  status === null || status === undefined ? '未填写' : (stateTexts[status] ?? '草稿')

/** The forms of a contract. */
export const getForm = endpoint<MaterialItem[]>('POST', '/api-pro/school/member/material/getForm', { reads: { status: 'number' } })

/** Its fields with what has been saved of each. */
export const savedFields = ({ content, formData }: MaterialItem): FormField[] =>
  (fieldsIn(content) ?? []).map((field) => ({ ...field, value: formData?.[field.__vModel__] }))

/** A material with its fields in place of the bare values, as the page that fills it in is handed it. */
export type OpenedMaterial = Omit<MaterialItem, 'formData'> & { formData: FormField[] }

/** Where that page finds it. It can hold the number of an ID card, so it never lies on the phone for good. */
export const OPENED_MATERIAL = 'materialData'
