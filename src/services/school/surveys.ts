import { change } from '@/calls'
import { config } from '@/config'
import { sendOnce } from '@/page'
import { httpRequest } from '@/runtime'
import { schoolTime } from '@/utils/dates'
import { formatDate } from '@/utils/format-date'
import { isMissing, textOf, valueOf, type Field, type FieldValue, type NamedValue } from '@/utils/form-field'
import type { Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import { fieldOf, fits, type DesignedField } from './designed-fields'

/** The school's surveys: their questions, and the record that their answers are sent in. */

/** A question, or something to look at. */
export interface SurveyField extends DesignedField {
  formId: Id
  /** One of `KIND`. */
  formCodeId: Id
  /** The answer. */
  defaultValue?: FieldValue
  /** Of a number; of several choices `max` is the most, and `maxZ` the fewest. */
  max?: number
  min?: number
  maxZ?: number
  /** The first one holds. */
  regList?: { pattern?: string; message?: string }[] | null
  /** The number of its page. */
  page?: number
  /** Of a date. */
  format?: string
}

const KIND = { title: 0, note: 1, number: 4, phone: 5, select: 6, cascader: 7, choices: 8, region: 9, date: 10, name: 11 } as const

const kindNames = ['', '', '单行文本', '多行文本', '数字文本', '手机号', '下拉选择', '级联选择', '选项组', '省市联动', '日期时间', '姓名']

/** How a question is drawn; undefined for one that isn't. */
export function drawnQuestion(question: SurveyField): Field | undefined {
  const field = fieldOf({ ...question, label: question.label || { textarea: '文字描述', color: '图片展示' }[question.tagIcon] })
  if (field?.control !== 'cascader') return field
  return Number(question.formCodeId) === KIND.region ? { ...field, control: 'region' } : { ...field, isNamed: true }
}

const BROKEN = '请输入正确的格式'

const isNoNumber = ({ formCodeId, defaultValue }: SurveyField): boolean => Number(formCodeId) === KIND.number && Number.isNaN(Number(defaultValue ?? ''))

/** Why a question's answer can't be handed in. 0 is an answer. */
function faultOf(question: SurveyField): string | undefined {
  const { defaultValue: answer, max, min, maxZ, regList } = question
  const kind = Number(question.formCodeId)
  if (isMissing(answer)) return `${kindNames[kind] ?? ''}不能为空`
  if (isNoNumber(question)) return BROKEN
  if (kind === KIND.number && max && Number(answer) > max) return `数字文本中数字不能大于${max}`
  if (kind === KIND.number && min && Number(answer) < min) return `数字文本中数字不能小于${min}`
  const count = [answer].flat().length
  if (kind === KIND.choices && max && count > max) return `不能大于${max}项`
  if (kind === KIND.choices && maxZ && count < maxZ) return `不能小于${maxZ}项`
  // Between a slash and "/g".
  const { pattern, message } = rowsIn(regList)?.[0] ?? {}
  const isBroken = pattern && [answer].flat().some((one) => !fits(pattern.slice(1, -2), String(valueOf(one))))
  return isBroken ? message || BROKEN : undefined
}

const asked = (pages: SurveyField[][]): SurveyField[] => pages.flat().filter(({ formCodeId }) => Number(formCodeId) > KIND.note)

/** The first thing that keeps the survey from being handed in, with its page and question. */
export function surveyFault(pages: SurveyField[][]): string | undefined {
  for (const question of asked(pages)) {
    const fault = Number(question.required) === 1 ? faultOf(question) : isNoNumber(question) ? BROKEN : undefined
    const { label = '', page } = question
    if (fault !== undefined) return `第${page}页,${label.slice(label.indexOf('.') + 1)},${fault}`
  }
  return undefined
}

/** Two blanks stand before the time, also where there is none. */
const timePatterns: Record<string, string> = {
  'yyyy-MM-dd': 'YYYY-MM-DD  ',
  'yyyy-MM-dd HH:mm': 'YYYY-MM-DD  HH:mm',
  'yyyy-MM-dd HH:mm:ss': 'YYYY-MM-DD  HH:mm:ss',
}

function timeOf({ formCodeId, required, format = '', defaultValue: answer }: SurveyField): string | undefined {
  const pattern = Number(formCodeId) === KIND.date && Number(required) === 1 && timePatterns[format]
  const date = schoolTime(typeof answer === 'string' ? answer : '')
  return pattern && !Number.isNaN(date.getTime()) ? formatDate(date, pattern) : undefined
}

/** A question with its answer, as the service takes it: of several choices each has an entry of its own. */
function entriesOf(question: SurveyField, questionNumber: number, surveyId: Id): object[] {
  const { defaultValue: answer, options } = question
  const kind = Number(question.formCodeId)
  const entry = { ...question, questionNumber, timeS: timeOf(question) }
  if (kind === KIND.region) {
    const { label, value } = (answer ?? { label: '', value: '' }) as NamedValue
    return [{ ...entry, formId: surveyId, defaultValue: String(value), cascadeText: label }]
  }
  if (kind !== KIND.select && kind !== KIND.cascader && kind !== KIND.choices) return [entry]
  const chosen = {
    ...entry,
    formId: surveyId,
    options: rowsIn(options)!
      .map(({ label }) => label)
      .join(),
  }
  if (kind === KIND.cascader) return [{ ...chosen, defaultValue: valueOf(answer), cascadeText: textOf(drawnQuestion(question)!, answer) }]
  return Array.isArray(answer) && answer.length ? answer.map((one) => ({ ...chosen, defaultValue: String(one) })) : [chosen]
}

interface Answering {
  surveyId: Id
  /** By which way the learner has come. */
  channel: string
  /** When they have opened the survey, in ms. */
  opened: number
  ipAddr: string
}

/** What the service keeps of a learner's answers. */
export function answerRecord(pages: SurveyField[][], { surveyId, channel, opened, ipAddr }: Answering) {
  const questions = asked(pages)
  const answerTo = (kind: number): unknown => questions.findLast(({ formCodeId }) => Number(formCodeId) === kind)?.defaultValue
  const entries = questions.reduce<object[]>((before, question) => [...before, ...entriesOf(question, before.length, surveyId)], [])
  return {
    mobile: answerTo(KIND.phone) ?? '',
    name: answerTo(KIND.name),
    anTime: new Date(opened).toISOString(),
    totalTime: Date.now() - opened,
    ipAddr,
    belongId: surveyId,
    anEffective: 0,
    dataSource: channel,
    quNum: entries.length,
    answer: JSON.stringify(entries),
  }
}

/** In ms: nobody waits longer for it. */
const LOOKUP_TIME = 3000

/** The phone's public address; empty where it can't be told. */
export async function publicAddress(): Promise<string> {
  const lookup = { url: `${config.ipLookupUrl}/cityjson?ie=utf-8`, method: 'POST', timeout: LOOKUP_TIME }
  const answer = await httpRequest(lookup).catch(() => undefined)
  return /\d{1,3}(\.\d{1,3}){3}/.exec(JSON.stringify(answer?.body ?? ''))?.[0] ?? ''
}

const postAnswer = change('POST', '/scrm-api/form/answer/add', { isPrivate: true })

export const addAnswer = (record: ReturnType<typeof answerRecord>): Promise<void> =>
  sendOnce(['survey', record.belongId], { send: () => postAnswer(record), content: record.answer, maybe: '问卷可能已提交' })
