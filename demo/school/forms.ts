/*
 * Turns submitted form JSON into checked values, renders those values as readable lines, and keeps
 * the lines for the office. valuesIn parses and checks field by field against the form's own
 * definition, throwing a Refusal at the first field that fails; linesOf then expects its result.
 * sendToOffice puts the finished lines into a list shared by all members.
 */
import type { FormField } from '../../src/services/school/forms'
import { textOf, type Choice, type Field } from '../../src/utils/form-field'
import type { Member } from '../account/members'
import { dateTimeText } from '../dates'
import { text } from '../fields'
import { ownPicture } from '../pictures'
import { Refusal, remember, type Call } from '../topic'

/** What members fill in for the school, whichever form it is. */

export type Values = Record<string, unknown>

/**
 * JSON null ends in the catch as well, because Object.entries throws on it; a bare number gives an
 * empty record.
 */
export function recordIn(json: unknown): Values {
  try {
    return Object.fromEntries(Object.entries(JSON.parse(text(json)) as object))
  } catch {
    throw new Refusal(400, '参数校验失败')
  }
}

const hasNone = (value: unknown): boolean => (Array.isArray(value) ? !value.length : !text(value).trim())

/**
 * Flattens nested choices to their leaves: a choice with children is replaced by them, so its own
 * value is not accepted as an answer.
 */
const choicesOf = ({ __slot__, options }: FormField): Choice[] => {
  const all = __slot__?.options ?? options ?? []
  return all.flatMap((choice) => (choice.children?.length ? choicesOf({ options: choice.children } as FormField) : choice))
}

/** The value of a field as it is kept, or a refusal. */
function checked(field: FormField, value: unknown): unknown {
  const { tagIcon, label, required, regList } = field.__config__
  // Emptiness comes first, so an optional field left blank skips the choice, picture and pattern
  // checks below.
  if (hasNone(value)) {
    if (required) throw new Refusal(500, `请填写${label}`)
    return value ?? ''
  }
  // One value and a list of values take the same path from here. Choices are compared strictly, so
  // "1" does not match 1.
  const given = [value].flat()
  const choices = choicesOf(field)
  if (choices.length && !given.every((one) => choices.some((choice) => choice.value === one))) throw new Refusal(500, `请重新选择${label}`)
  if (tagIcon === 'selfUpload' || tagIcon === 'uploadPicture') {
    const own = given.map((one) => ownPicture(text(one)))
    if (own.includes(undefined)) throw new Refusal(500, `请重新上传${label}`)
    return Array.isArray(value) ? own : own[0]
  }
  // Patterns are stored with a delimiter at both ends: "/^\d+$/" becomes "^\d+$". Flags after the
  // closing slash would break the cut.
  const broken = regList?.find(({ pattern }) => pattern && !new RegExp(pattern.slice(1, -1)).test(text(value)))
  if (broken) throw new Refusal(500, `${label}格式不正确`)
  if (text(value).length > (field.maxlength ?? Infinity)) throw new Refusal(500, `${label}太长了`)
  return value
}

/**
 * Walks the form's fields, not the submitted keys, so anything the form doesn't define is dropped.
 */
export function valuesIn(fields: FormField[], formJson: unknown): Values {
  const given = recordIn(formJson)
  return Object.fromEntries(fields.map((field) => [field.__vModel__, checked(field, given[field.__vModel__])]))
}

/** A form as its reader sees it: a line for each field that holds something. */
export const linesOf = (fields: FormField[], values: Values): string[] =>
  fields.flatMap((field) => {
    const { tagIcon, label = '' } = field.__config__
    const value = values[field.__vModel__]
    return hasNone(value) ? [] : `${label}：${textOf({ control: tagIcon as Field['control'], label, options: choicesOf(field) }, value)}`
  })

interface HandedIn {
  title: string
  from: string
  time: string
  lines: string[]
}

/** What the office can read beside the materials of contracts, the newest first. */
export const letters = remember('forms handed in', (): HandedIn[] => [])

export function sendToOffice(call: Call, { account, phone }: Member, title: string, lines: string[]): void {
  letters(call).unshift({ title, lines, from: account || phone, time: dateTimeText(new Date()) })
}
