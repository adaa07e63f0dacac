import type { Major } from '../../data/majors'
import { addDays, dayText, monthDayText, nextYearly } from '../../dates'
import { ok, type Routes } from '../../topic'
import { findMajor } from '../catalogue'

function timeAxis(major: Major) {
  const exam = nextYearly(major.examDay)
  const between = (first: number, last: number): string =>
    `${monthDayText(addDays(exam, first))}—${monthDayText(addDays(exam, last))}`
  const year = exam.getFullYear()
  const items = [
    { itemId: 1, parentId: 0, name: '报考指南', details: '' },
    { itemId: 2, parentId: 1, name: '报名条件', details: `<p>报考${major.majorName}，请先核对学历与从业年限要求，具体以当年报名公告为准。</p>` },
    { itemId: 3, parentId: 1, name: '报名流程', details: '<p>注册账号 → 填写信息 → 上传照片 → 资格核查 → 缴费 → 打印报名表。</p>' },
    { itemId: 4, parentId: 0, name: '考试科目', details: '' },
    ...major.subjects.map(({ subjectId, subjectName }) => ({
      itemId: subjectId, parentId: 4, name: subjectName, details: `<p>《${subjectName}》为${major.majorName}考试科目之一。</p>`,
    })),
  ]
  return {
    year,
    majorName: major.majorName,
    overTime: dayText(exam),
    startTime: `${dayText(exam)} 09:00:00`,
    signUpTime: between(-80, -70),
    zkzTime: between(-7, -1),
    examTime: monthDayText(exam),
    selectScoreTime: `${monthDayText(addDays(exam, 60))}起`,
    getCardTime: `${monthDayText(addDays(exam, 120))}起`,
    timeAxisItemList: items,
  }
}

/** When an exam takes place, and what is due before and after it. */
export const routes: Routes = {
  'GET /api-pro/school/org/getTimeAxis': ({ data }) => {
    const major = findMajor(data.majorId)
    return ok(major ? [timeAxis(major)] : [])
  },
}
