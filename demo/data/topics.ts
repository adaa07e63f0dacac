/** Majors with a page of their own in the course tab. */
export const topicMajors = [1101, 1102, 1401]

/** A way to the exam that the school recommends. */
export interface Plan {
  name: string
  /** Each subject is taught in these classes; the first one is recommended. */
  classNames: string[]
  /** Subjects that have no courses yet. */
  announced?: { name: string; price: number }[]
  suits: string
  /** Name of the phase, then its classes. */
  phases: [name: string, ...classes: string[]][]
  validity: string
  gifts: string[]
  promises: string[]
}

export const plans: Plan[] = [
  {
    name: '全程通关方案',
    classNames: ['精讲班', '单科班', '真题班'],
    announced: [{ name: '考前密训（筹备中）', price: 299 }],
    suits: '第一次报考，想系统学完全部内容的学员；\n每天能安排一到两小时学习的上班族。',
    phases: [
      ['打基础', '教材精讲班', '章节练习课', '每周答疑课'],
      ['抓重点', '历年真题解析班', '高频考点十五讲'],
      ['冲刺', '考前串讲班', '全真模考讲评'],
      ['考后', '估分与成绩复核指导'],
    ],
    validity: '自报名之日起至当期考试结束后30天，未通过可免费重学一期。',
    gifts: ['电子版精讲讲义一套', '近五年真题与解析', '考前重点速记手册', '章节思维导图'],
    promises: ['讲师每晚七点半在线答疑', '班主任每周跟进学习进度', '课程随考试大纲免费更新', '开课七天内可申请退费'],
  },
  {
    name: '冲刺提分方案',
    classNames: ['真题班', '串讲班', '冲刺班'],
    suits: '已经学过一遍教材，想在考前集中提分的学员；\n上次考试只差几分的学员。',
    phases: [
      ['查漏', '入学测评', '薄弱章节补讲'],
      ['提分', '历年真题解析班', '考前串讲班'],
    ],
    validity: '自报名之日起至当期考试结束。',
    gifts: ['近五年真题与解析', '考前重点速记手册'],
    promises: ['错题逐题讲解', '两次全真模考与讲评', '课程随考试大纲免费更新'],
  },
  {
    name: '单科突破方案',
    classNames: ['精讲班', '单科班'],
    suits: '只剩一两科没有通过的学员；\n想先学一科再决定的学员。',
    phases: [
      ['精学', '单科精讲班'],
      ['精练', '单科题库训练', '单科模考'],
      ['回顾', '考前重点串讲'],
    ],
    validity: '自报名之日起365天。',
    gifts: ['本科目电子讲义', '本科目思维导图'],
    promises: ['讲师在线答疑', '课程随考试大纲免费更新'],
  },
]
