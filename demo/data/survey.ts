/*
 * Defines the survey once as pages of fields and derives two forms from it: a record whose
 * `styles` holds the pages as JSON text, and a flat list of the fields. The text is made when the
 * module loads, so a later change to a field object shows in the list but not in the text.
 */
import type { SurveyField } from '../../src/services/school/surveys'

/** The school's survey: pages of questions, which the app draws by their kind and control. */

const choices = (...labels: string[]) => labels.map((label, place) => ({ label, value: place + 1 }))

/**
 * Values are unique only among siblings: 地铁 has 1, as does its parent 上班路上. An answer is therefore
 * clear only as a path, such as 1, 1. 家里 has no children and is chosen by itself.
 */
const places = [
  { label: '上班路上', value: 1, children: choices('地铁', '公交') },
  { label: '单位', value: 2, children: [{ label: '工位', value: 21 }, { label: '休息室', value: 22 }] },
  { label: '家里', value: 3 },
]

/**
 * The picture, formId 4, takes an id but no number in its label, so from there on the labels run
 * one behind: formId 5 is question 4. Radio and checkbox share formCodeId 8 and differ by
 * `tagIcon`. The phone pattern is a string because a RegExp would become {} in JSON.
 */
const pages: SurveyField[][] = [
  [
    {
      formId: 1, formCodeId: 8, tagIcon: 'radio', page: 1, required: true, max: 1, maxZ: 1,
      label: '1.您平时主要在什么时候做题？', options: choices('上下班路上', '午休', '晚上', '周末'),
    },
    {
      formId: 2, formCodeId: 8, tagIcon: 'checkbox', page: 1, required: true, max: 3, maxZ: 1,
      label: '2.您最常用题库的哪些功能？（最多选三项）', options: choices('章节练习', '历年真题', '模拟考试', '错题本', '每日一练'),
    },
    { formId: 3, formCodeId: 6, tagIcon: 'select', page: 1, required: true, label: '3.您觉得题目难度怎么样？', options: choices('偏易', '正好', '偏难') },
  ],
  [
    { formId: 4, formCodeId: 1, tagIcon: 'color', label: '题库首页', src: '/static/images/news/3.svg' },
    { formId: 5, formCodeId: 4, tagIcon: 'input', type: 'number', page: 2, required: true, min: 1, max: 24, label: '4.您每周做题几小时？' },
    { formId: 6, formCodeId: 7, tagIcon: 'cascader', page: 2, placeholder: '请选择地点', label: '5.您常在哪里做题？', options: places },
    { formId: 7, formCodeId: 10, tagIcon: 'date-range', page: 2, format: 'yyyy-MM-dd', label: '6.您打算在哪段时间冲刺？' },
    { formId: 8, formCodeId: 3, tagIcon: 'textarea', page: 2, maxlength: 200, label: '7.您希望题库在哪些方面改进？' },
  ],
  [
    { formId: 9, formCodeId: 11, tagIcon: 'input', page: 3, label: '8.怎么称呼您？', maxlength: 20 },
    {
      formId: 10, formCodeId: 5, tagIcon: 'phone', page: 3, required: true, maxlength: 11, label: '9.您的手机号',
      regList: [{ pattern: '/^1\\d{10}$/g', message: '请输入正确的手机号' }],
    },
    { formId: 11, formCodeId: 9, tagIcon: 'cascader', page: 3, placeholder: '请选择地区', label: '10.您所在的地区' },
    { formId: 12, formCodeId: 2, tagIcon: 'input', page: 3, maxlength: 50, label: '11.您的工作单位' },
  ],
]

export const survey = { id: 71, surveyName: '题库使用情况调研', channelsName: '题库首页', styles: JSON.stringify(pages) }

/**
 * Includes the picture, which asks nothing, so its length of 12 is one more than the numbered
 * questions.
 */
export const questions = pages.flat()
