import { sameId, type Id } from './ids'

export interface Choice {
  label: string
  value: Id
  children?: Choice[]
}

/** One field of a form, however that is written down, as `<FormField>` draws it. */
export interface Field {
  control:
    | 'input' | 'textarea' | 'radio' | 'checkbox' | 'select' | 'selects' | 'cascader' | 'region'
    | 'date' | 'time' | 'date-range' | 'time-range' | 'selfUpload' | 'uploadPicture' | 'color'
  label: string
  needed?: boolean
  /** Stands in place of a missing value, and `placeholder` while one is typed. */
  hint?: string
  placeholder?: string
  inputmode?: 'numeric' | 'decimal' | 'tel'
  maxlength?: number
  /** Takes no space from the keyboard. */
  isUnspaced?: boolean
  options?: Choice[]
  /** Of a picture to look at. */
  src?: string
}

/** What is chosen of a region. */
export type RegionValue = Pick<Choice, 'label' | 'value'>

/** Its label, however deep it lies. */
function labelOf(options: Choice[], value: unknown): string | undefined {
  for (const { label, value: own, children = [] } of options) {
    const found = sameId(own, value as Id) ? label : labelOf(children, value)
    if (found !== undefined) return found
  }
  return undefined
}

export const isMissing = (value: unknown): boolean => value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)

const signs: { [Control in Field['control']]?: string } = { 'time-range': '-', 'date-range': ' 至 ' }

/** A value as people read it; empty while there is none. */
export function textOf({ control, options = [] }: Field, value: unknown): string {
  if (control === 'region') return (value as RegionValue | undefined)?.label ?? ''
  const values = control === 'selects' ? String(value ?? '').split(',') : [value ?? ''].flat()
  return values.map((one) => labelOf(options, one) ?? String(one)).join(signs[control] ?? ',')
}
