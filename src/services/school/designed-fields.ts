import { log } from '@/runtime'
import type { Choice, Field } from '@/utils/form-field'
import { rowsIn } from '@/utils/records'

/** What both of the school's designers, that of forms and that of surveys, write of a field. */
export interface DesignedField {
  /** How it is filled in. */
  tagIcon: string
  label?: string
  /** true or 1. */
  required?: boolean | number
  options?: Choice[] | null
  placeholder?: string
  maxlength?: number
  type?: string
  src?: string
}

const controls = [
  'input',
  'textarea',
  'radio',
  'checkbox',
  'select',
  'cascader',
  'date',
  'time',
  'date-range',
  'time-range',
  'selfUpload',
  'uploadPicture',
  'color',
] as const satisfies Field['control'][]

const inputmodes: Record<string, Field['inputmode']> = { number: 'numeric', digit: 'decimal', tel: 'tel' }

/** In the tree a choice with an empty list leads no deeper. */
function choicesIn(options: Choice[] | null | undefined, isNumber: boolean): Choice[] {
  return (rowsIn(options) ?? []).map(({ label, value, children }) => {
    const choice = { label, value: isNumber ? Number(value) : value }
    return children?.length ? { ...choice, children: choicesIn(children, isNumber) } : choice
  })
}

/** How it is drawn; undefined for one that isn't. */
export function fieldOf({ tagIcon, label = '', required, options, placeholder, maxlength, type = '', src }: DesignedField): Field | undefined {
  const isPhone = tagIcon === 'phone'
  const control = isPhone ? 'input' : controls.find((known) => known === tagIcon)
  if (!control || (control === 'color' && !src)) return undefined
  const needed = Number(required) === 1
  const isTyped = control === 'input' || control === 'textarea'
  const hint = `${needed ? '必填，' : ''}点击${isTyped ? '输入' : '选择'}`
  return {
    control,
    label,
    needed,
    placeholder,
    maxlength,
    src,
    hint: control === 'time-range' ? '选择时间段' : (!isTyped && control !== 'select' && placeholder) || hint,
    inputmode: isPhone ? 'tel' : inputmodes[type],
    isUnspaced: true,
    options: choicesIn(options, control === 'radio' || control === 'checkbox'),
  }
}

/** Whether a text fits a rule; one that nobody can read holds for none. */
export function fits(pattern: string, text: string): boolean {
  try {
    return new RegExp(pattern).test(text)
  } catch (error) {
    log.error('pattern', pattern, error)
    return true
  }
}
