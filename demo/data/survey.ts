/** The school's survey: pages of questions, which the app draws by their kind and control. */

const choices = (...labels: string[]) => labels.map((label, place) => ({ label, value: place + 1 }))

const pages = [
  [
    {
      formId: 1, formCodeId: 8, tagIcon: 'radio', page: 1, required: true, max: 1, maxZ: 1,
      label: '1.您平时主要在什么时候做题？', options: choices('上下班路上', '午休', '晚上', '周末'),
    },
    {
      formId: 2, formCodeId: 8, tagIcon: 'checkbox', page: 1, required: true, max: 3, maxZ: 1,
      label: '2.您最常用题库的哪些功能？（最多选三项）', options: choices('章节练习', '历年真题', '模拟考试', '错题本', '每日一练'),
    },
  ],
  [{ formId: 3, formCodeId: 3, tagIcon: 'textarea', page: 2, required: false, maxlength: 200, label: '3.您希望题库在哪些方面改进？' }],
]

export const survey = { id: 71, surveyName: '题库使用情况调研', channelsName: '题库首页', styles: JSON.stringify(pages) }
