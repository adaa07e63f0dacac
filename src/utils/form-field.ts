import { sameId, type Id } from './ids'
import { isRecord } from './records'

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
  /** What is chosen is kept with its label: other branches of its tree may hold the same value. */
  isNamed?: boolean
  /** Of a picture to look at. */
  src?: string
}

/** What is chosen of a region, or of a tree that `isNamed`. */
export type NamedValue = Pick<Choice, 'label' | 'value'>

export const valueOf = (answer: unknown): Id => (isRecord(answer) ? (answer as NamedValue).value : (answer as Id))

/** What can be chosen of a tree: what leads there may have the same values. */
export const endsOf = <Node extends Choice>(options: Node[]): Node[] =>
  options.flatMap((choice) => (choice.children?.length ? endsOf(choice.children as Node[]) : [choice]))

const labelOf = (options: Choice[], value: unknown): string | undefined => endsOf(options).find((end) => sameId(end.value, value as Id))?.label

export const isMissing = (value: unknown): boolean => value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)

const signs: { [Control in Field['control']]?: string } = { 'time-range': '-', 'date-range': ' 至 ' }

/** A value as people read it; empty while there is none. */
export function textOf({ control, options = [] }: Field, value: unknown): string {
  if (isRecord(value)) return (value as NamedValue).label
  const values = control === 'selects' ? String(value ?? '').split(',') : [value ?? ''].flat()
  return values.map((one) => labelOf(options, one) ?? String(one)).join(signs[control] ?? ',')
}
