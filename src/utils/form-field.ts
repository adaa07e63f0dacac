import { sameId, type Id } from './ids'
import { isRecord } from './records'

export interface Choice {
  label: string
  value: Id
  children?: Choice[]
}

/** What is chosen of a region, or of a tree that `isNamed`. */
export type NamedValue = Pick<Choice, 'label' | 'value'>

/** What each control of a form holds. */
interface Values {
  /** A text of one line, and a longer one. */
  input: string
  textarea: string
  /** One choice: all are seen, or rise from the foot. */
  radio: Id
  select: Id
  /** Several; those that rise from the foot joined by commas. */
  checkbox: Id[]
  selects: string
  /** One of a tree. */
  cascader: Id | NamedValue
  region: NamedValue
  date: string
  time: string
  'date-range': string[]
  'time-range': string[]
  /** Addresses of pictures. */
  selfUpload: string[]
  /** Only to be looked at. */
  uploadPicture: string
  color: string
}

export type Control = keyof Values

/** Missing until something is filled in. */
export type FieldValue<Kind extends Control = Control> = Values[Kind] | null | undefined

/** One field of a form, however that is written down, as `<FormField>` draws it. */
export interface Field<Kind extends Control = Control> {
  /** Missing: a text of one line. */
  control?: Kind
  label: string
  needed?: boolean
  /** Stands in place of a missing value, and `placeholder` while one is typed. */
  hint?: string
  placeholder?: string
  /** What the form says while it is `needed` and empty, if not its hint. */
  missing?: string
  inputmode?: 'numeric' | 'decimal' | 'tel'
  maxlength?: number | string
  /** Takes no space from the keyboard. */
  isUnspaced?: boolean
  options?: Choice[]
  /** What is chosen is kept with its label: other branches of its tree may hold the same value. */
  isNamed?: boolean
  /** Of a picture to look at. */
  src?: string
}

export const valueOf = (answer: unknown): Id => (isRecord(answer) ? (answer as NamedValue).value : (answer as Id))

/** What can be chosen of a tree: what leads there may have the same values. */
export const endsOf = <Node extends Choice>(options: Node[]): Node[] =>
  options.flatMap((choice) => (choice.children?.length ? endsOf(choice.children as Node[]) : [choice]))

const labelOf = (options: Choice[], value: unknown): string | undefined => endsOf(options).find((end) => sameId(end.value, value as Id))?.label

export const isMissing = (value: unknown): boolean => value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)

const signs: { [Kind in Control]?: string } = { 'time-range': '-', 'date-range': ' 至 ' }

/** A value as people read it; empty while there is none. */
export function textOf({ control, options = [] }: Field, value: unknown): string {
  if (isRecord(value)) return (value as NamedValue).label
  const values = control === 'selects' ? String(value ?? '').split(',') : [value ?? ''].flat()
  return values.map((one) => labelOf(options, one) ?? String(one)).join(signs[control!] ?? ',')
}
