import { change } from '@/calls'
import { isMissing, type Choice, type Field, type FieldValue } from '@/utils/form-field'
import { readJson } from '@/utils/json'
import { uniqueBy } from '@/utils/lists'
import { isRecord, rowsIn } from '@/utils/records'
import { fieldOf, fits, type DesignedField } from './designed-fields'

/** The forms that the school's office designs, for contracts and for courses. */

/** A field as the designer writes it. */
export interface FormField extends Pick<DesignedField, 'options' | 'placeholder' | 'maxlength'> {
  /** Names its value. */
  __vModel__: string
  __config__: Pick<DesignedField, 'tagIcon' | 'label' | 'required'> & { regList?: { pattern?: string; message?: string }[] | null }
  /** Has the choices of those that aren't a tree. */
  __slot__?: { options?: Choice[] | null }
  /** What has been saved. */
  value?: FieldValue
}

export type FormValues = Record<string, FieldValue>

/** The fields of a form's document; undefined for one that can't be read. */
export function fieldsIn(content: string | null | undefined): FormField[] | undefined {
  const document = readJson<{ fields?: FormField[] | null }>(content)
  return isRecord(document) ? rowsIn(document.fields) : undefined
}

export const drawn = ({ __config__, __slot__, options, placeholder, maxlength }: FormField): Field | undefined =>
  fieldOf({ ...__config__, options: __slot__?.options ?? options, placeholder, maxlength })

/** 0 counts as none. */
export const isEmpty = (value: unknown): boolean => value === 0 || isMissing(value)

function initialValue(field: FormField): FieldValue {
  const { control, options = [] } = drawn(field) ?? {}
  return field.value || (control === 'selfUpload' ? [] : control === 'radio' ? (options[0]?.value ?? '') : '')
}

/** What a form begins with. Fields of one name share a value, which is that of the first. */
export const initialValues = (fields: FormField[]): FormValues =>
  Object.fromEntries(uniqueBy(fields, ({ __vModel__ }) => __vModel__).map((field) => [field.__vModel__, initialValue(field)]))

function missingText({ control, label, placeholder }: Field): string {
  if (control === 'selfUpload') return '请上传图片'
  const isNamed = control === 'checkbox' || control?.endsWith('-range')
  return isNamed ? `请选择${label}` : placeholder || `请填写${label}`
}

/** Why the form can't be handed in yet, in its designer's words. Only what is needed is looked at. */
export function faultIn(fields: FormField[], values: FormValues): string | undefined {
  for (const field of fields) {
    const shown = drawn(field)
    if (!shown?.needed || shown.control === 'radio' || shown.control === 'uploadPicture') continue
    const value = values[field.__vModel__]
    if (isEmpty(value) || (shown.control === 'textarea' && /^ +$/.test(String(value)))) return missingText(shown)
    if (shown.control !== 'input') continue
    // Between two slashes.
    const broken = rowsIn(field.__config__.regList)?.find(({ pattern }) => pattern && !fits(pattern.slice(1, -1), String(value)))
    if (broken) return broken.message || '请输入正确的格式'
  }
  return undefined
}

/** Takes a form for a contract, or for a course. */
export const saveForm = change('POST', '/api-pro/school/member/material/save', { repeats: true, isPrivate: true })
