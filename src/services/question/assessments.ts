import { change, endpoint } from '@/calls'
import type { Field } from '@/utils/form-field'
import type { Id } from '@/utils/ids'
import { listedIn } from '@/utils/lists'
import { rowsIn } from '@/utils/records'

/** The smart assessment of a subject. */
export interface Assessment {
  id: Id
  name: string
  paperId: Id
  paperType: number
  paperName: string
  questionCount: number
  score: number
  /** The fields of the form that comes before it, as JSON. */
  formConfig: string
  /** 0: no tries are left. */
  isWrite: number
}

/** Nothing where the subject has none. */
export const getEval = endpoint<Assessment | null>('GET', '/api-pro/exam/eval/getEval', { reads: { isWrite: 'number', paperType: 'number' } })

/** Where the assessment that has been chosen is kept for its form. */
export const CHOSEN_ASSESSMENT = 'sevaluationData'

interface ProfileChoice {
  labelVal: Id
  labelName: string
  tags?: { id: Id }[] | null
}

/** A field of the form that comes before an assessment. */
export interface EvalFormField {
  /** Names its value. */
  labelVal: string
  labelName: string
  /** 1 a text, 2 a date, 3 choices to tap, 4 a sheet of choices. */
  type: number
  /** Of choices: 1 one, 2 several. */
  typeSub?: number
  otherContent?: ProfileChoice[] | null
}

const controls = [['input'], ['date'], ['radio', 'checkbox'], ['select', 'selects']] as const

export function drawnProfileField({ labelName: label, type, typeSub = 1, otherContent }: EvalFormField): Field | undefined {
  const control = controls[type - 1]?.[Number(typeSub) - 1] ?? controls[type - 1]?.[0]
  const options = (rowsIn(otherContent) ?? []).map(({ labelName, labelVal }) => ({ label: labelName, value: String(labelVal) }))
  const hint = control === 'input' ? '请输入' : '请选择'
  return control && { control, label, options, needed: true, hint, missing: hint + label }
}

/** What is chosen says of the learner: the first tag of each, joined by commas. Undefined for a field that says nothing. */
export function tagsOf({ otherContent }: EvalFormField, value: unknown): string | undefined {
  const choices = rowsIn(otherContent) ?? []
  if (!choices[0]?.tags?.length) return undefined
  const chosen = listedIn(String(value))
  return choices
    .filter(({ labelVal }) => chosen.includes(String(labelVal)))
    .map(({ tags }) => tags?.[0]?.id ?? '')
    .join()
}

export const saveProfile = change('POST', '/api-pro/exam/eval/his', { repeats: true, isPrivate: true })
