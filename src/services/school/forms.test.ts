/*
 * Follows a designed form from its first values through its faults to its completeness, and checks
 * how tree choices are drawn. Nearly all cases build on one needed field named "a", labelled 学历,
 * and change only what they are about, so an expected message shows which rule of faultIn
 * answered.
 */
import { expect, test } from 'vitest'
import { textOf, type FieldValue } from '@/utils/form-field'
import { drawn, faultIn, initialValues, isEmpty, type FormField } from './forms'

const options = [{ label: '中专', value: 1 }, { label: '大专', value: 2 }]

/**
 * __config__ comes after the spread of own, so the settings of a field are changed through the
 * third argument; passing them in own would have no effect.
 */
const field = (tagIcon: string, own: Partial<FormField> = {}, config: Partial<FormField['__config__']> = {}): FormField => ({
  __vModel__: 'a', placeholder: '请填好', __slot__: { options }, ...own, __config__: { tagIcon, label: '学历', required: true, ...config },
})

test.each<[string, FormField, unknown]>([
  ['a text', field('input'), ''],
  ['a radio', field('radio'), 1],
  ['pictures', field('selfUpload'), []],
  ['what has been saved', field('radio', { value: 2 }), 2],
  ['a kind that isn’t known', field('slider'), ''],
  ['a saved value of such a kind', field('slider', { value: 7 }), 7],
])('%s begins a form', (_, only, value) => {
  // The second field has the same name and a value of its own, which must not replace that of the
  // first, even where the first begins empty.
  expect(initialValues([only, field('input', { value: 'of the second field' })])).toEqual({ a: value })
})

/**
 * Only the first rule has words. A fault in a later one therefore has to fall back to the general
 * message.
 */
const rules = (...patterns: string[]): Partial<FormField['__config__']> => ({ regList: patterns.map((pattern, index) => ({ pattern, message: index ? '' : '不对' })) })

// In the case of the later rule the first pattern is empty and skipped; the second loses its
// slashes, becomes ^\d+$ and rejects x1.
test.each<[string, FormField, FieldValue, string | undefined]>([
  ['an empty text', field('input'), '', '请填好'],
  ['an empty text whose designer has no words for it', field('input', { placeholder: undefined }), '', '请填写学历'],
  ['one that fits no rule', field('input', {}, rules('/^\\d+$/')), 'x1', '不对'],
  ['one that breaks a later rule without words', field('input', {}, rules('', '/^\\d+$/')), 'x1', '请输入正确的格式'],
  ['one that fits anywhere', field('input', {}, rules('/\\d/')), 'x1', undefined],
  ['a rule that nobody can read', field('input', {}, rules('/(/')), 'x', undefined],
  ['what needn’t be there', field('input', {}, { required: false, ...rules('/^\\d+$/') }), 'x', undefined],
  ['spaces alone', field('textarea'), '  ', '请填好'],
  ['the number 0', field('select'), 0, '请填好'],
  ['no picture', field('selfUpload'), [], '请上传图片'],
  ['boxes that were marked and unmarked', field('checkbox'), [], '请选择学历'],
  ['no time', field('time-range'), '', '请选择学历'],
  ['no file from a computer', field('uploadPicture'), '', undefined],
  ['an untouched radio of value 0', field('radio'), 0, undefined],
])('%s', (_, only, value, fault) => {
  expect(faultIn([only], { a: value })).toBe(fault)
})

test.each([1, 2, 3, 4])('a saved choice shows in a tree of %i levels', (levels) => {
  const leaf = { label: '市政', value: 9, children: [] }
  // Wraps the leaf levels - 1 times, so one level is the leaf alone. The branches get the values 0
  // to 2 at most and can't be mistaken for the leaf's 9.
  const tree = Array.from({ length: levels - 1 }).reduce<object>((child, _, place) => ({ label: `${place}`, value: place, children: [child] }), leaf)
  const cascader = drawn(field('cascader', { __slot__: undefined, options: [tree] as never }))!
  expect(textOf(cascader, 9)).toBe('市政')
  // The leaf came with an empty list of children, which must be gone from what is drawn.
  expect(JSON.stringify(cascader.options)).not.toContain('[]')
})

test('a choice shows its own name where the branch that leads to it has the same value', () => {
  const options = [{ label: '上班路上', value: 1, children: [{ label: '地铁', value: 1 }] }]
  expect(textOf({ control: 'cascader', label: '', options }, 1)).toBe('地铁')
})

test('a form is complete only without blanks, and 0 is one', () => {
  expect(['', 0, [], null].map(isEmpty)).toEqual([true, true, true, true])
  expect(['x', 1, [1], false].map(isEmpty)).toEqual([false, false, false, false])
})
