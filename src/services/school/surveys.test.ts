/*
 * Checks both ends of handing in a survey: which fault holds it back, and which record is sent
 * once nothing does. Questions come from one small builder, so a case states only its kind, its
 * answer and what differs. The record's entries travel as a JSON string, which the tests parse
 * before they compare.
 */
import { expect, test, vi } from 'vitest'
import { answerRecord, surveyFault, type SurveyField } from './surveys'

const options = ['甲', '乙', '丙'].map((label, place) => ({ label, value: place + 1 }))
/**
 * `own` is spread last and so overrides the rest. Faults name the label from behind its first dot:
 * "4.问题" becomes "问题".
 */
const asked = (formCodeId: number, defaultValue: SurveyField['defaultValue'], own: Partial<SurveyField> = {}): SurveyField => ({
  formId: formCodeId, formCodeId, tagIcon: 'input', label: '4.问题', page: 2, required: true, options, defaultValue, ...own,
})

// A bound of 0 counts as none, so -2 passes between 0 and 0. An optional number may stay empty but
// must still be a number, and a pattern that can't be compiled blocks nobody.
test.each<[SurveyField, string | undefined]>([
  [asked(2, ''), '第2页,问题,单行文本不能为空'],
  [asked(8, [], { label: '问题' }), '第2页,问题,选项组不能为空'],
  [asked(6, 0), undefined],
  [asked(2, '', { required: false }), undefined],
  [asked(0, ''), undefined],
  [asked(4, '13', { max: 12 }), '第2页,问题,数字文本中数字不能大于12'],
  [asked(4, '2', { min: 3 }), '第2页,问题,数字文本中数字不能小于3'],
  [asked(4, '-2', { min: 0, max: 0 }), undefined],
  [asked(4, '1.5.9-', { required: false }), '第2页,问题,请输入正确的格式'],
  [asked(8, [1, 2, 3], { max: 2 }), '第2页,问题,不能大于2项'],
  [asked(8, [1], { maxZ: 2 }), '第2页,问题,不能小于2项'],
  [asked(5, '12', { regList: [{ pattern: '/^\\d{11}$/g', message: '请输入手机号' }, { pattern: '/x/g', message: '' }] }), '第2页,问题,请输入手机号'],
  [asked(5, '12', { regList: [{ pattern: '/(/g', message: '请输入手机号' }] }), undefined],
])('$0.defaultValue for a question of kind $0.formCodeId', (question, fault) => {
  // The answered question in front shows that the search goes on past it; the 2 in the message is
  // the question's own `page`.
  expect(surveyFault([[asked(2, '有')], [question]])).toBe(fault)
})

test('of a tree whose branches share their values the chosen one is sent', () => {
  const tree = ['上班路上', '单位'].map((label, place) => ({ label, value: place + 1, children: [{ label: `${label}，坐着`, value: 1 }, { label: `${label}，站着`, value: 2 }] }))
  // Both branches have a leaf with value 1, so only the label kept in the answer tells which was
  // chosen.
  const question = asked(7, { label: '单位，坐着', value: 1 }, { tagIcon: 'cascader', options: tree })
  const { answer } = answerRecord([[question]], { surveyId: 71, channel: '', opened: 0, ipAddr: '' })
  expect(JSON.parse(answer)).toMatchObject([{ defaultValue: 1, cascadeText: '单位，坐着' }])
})

test('each choice has an entry, and name and phone stand beside them', () => {
  // The clock stands still at 01:00 UTC, which makes `totalTime` exactly 5000 and `anTime` five
  // seconds before the hour.
  vi.useFakeTimers({ now: Date.UTC(2027, 0, 5, 1) })
  const pages = [
    [asked(1, ''), asked(11, '何窈'), asked(8, [1, 3])],
    [
      asked(7, 2, { tagIcon: 'cascader' }),
      asked(9, { label: '湖南省-长沙市-岳麓区', value: '430104' }, { tagIcon: 'cascader' }),
      asked(10, '2027-1-5', { format: 'yyyy-MM-dd HH:mm' }),
      asked(10, ['2027-1-5', '2027-2-1'], { format: 'yyyy-MM-dd' }),
      asked(5, '13800001111'),
    ],
  ]
  const { answer, ...record } = answerRecord(pages, { surveyId: 71, channel: '默认渠道', opened: Date.now() - 5000, ipAddr: '' })
  expect(record).toEqual({
    mobile: '13800001111', name: '何窈', anTime: '2027-01-05T00:59:55.000Z', totalTime: 5000, ipAddr: '', belongId: 71, anEffective: 0,
    dataSource: '默认渠道', quNum: 8,
  })
  const entries = JSON.parse(answer) as Record<string, unknown>[]
  // A question's number is the count of entries before it: both choices get 1, and the next
  // question gets 3.
  expect(entries.map(({ questionNumber, defaultValue }) => [questionNumber, defaultValue])).toEqual([
    [0, '何窈'], [1, '1'], [1, '3'], [3, 2], [4, '430104'], [5, '2027-1-5'], [6, ['2027-1-5', '2027-2-1']], [7, '13800001111'],
  ])
  expect(entries[1]).toMatchObject({ formId: 71, options: '甲,乙,丙' })
  expect(entries[3]).toMatchObject({ formId: 71, cascadeText: '乙' })
  expect(entries[4]).toMatchObject({ cascadeText: '湖南省-长沙市-岳麓区' })
  // The pair of dates gets no `timeS`, since only an answer that is a single string is read as a
  // time.
  expect(entries.map(({ timeS }) => timeS).filter(Boolean)).toEqual(['2027-01-05  00:00'])
})
