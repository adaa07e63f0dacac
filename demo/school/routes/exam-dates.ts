import { feeOf, guide, type GuideItem } from '../../data/exam-guide'
import type { Major } from '../../data/majors'
import { provinceNames, WITHOUT_DATES } from '../../data/provinces'
import { addDays, dayText, monthDayText, nextYearly } from '../../dates'
import { text } from '../../fields'
import { ok, type Routes } from '../../topic'
import { findMajor } from '../catalogue'

/** Each after the one that it belongs to, and with its own subjects for every exam. */
function itemsOf(major: Major, year: number) {
  const subjects = major.subjects.map(({ subjectName }) => ({ name: subjectName, details: `<p>《${subjectName}》为{major}考试科目之一。</p>` }))
  const all: GuideItem[] = [...guide, { name: '考试科目', below: subjects }]
  const fill = (words = ''): string => words.replaceAll('{major}', major.majorName).replaceAll('{year}', String(year)).replaceAll('{fee}', feeOf(major))
  const row = ({ name, details }: GuideItem, itemId: number, parentId = 0) => ({ itemId, parentId, name, details: fill(details) })
  return all.flatMap((item, index) => {
    const itemId = (index + 1) * 100
    return [row(item, itemId), ...(item.below ?? []).map((child, place) => row(child, itemId + place + 1, itemId))]
  })
}

/** Provinces hold their exams some weeks after the day that counts for the country, neighbours in the list not in the same one. */
const weeksLater = (province: string): number => (provinceNames.includes(province) ? 1 + (provinceNames.indexOf(province) % 5) : 0)

function timeAxis(major: Major, province: string) {
  const exam = addDays(nextYearly(major.examDay), 7 * weeksLater(province))
  const between = (first: number, last: number): string => `${monthDayText(addDays(exam, first))}—${monthDayText(addDays(exam, last))}`
  const year = exam.getFullYear()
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
    timeAxisItemList: itemsOf(major, year),
  }
}

/** When an exam takes place, in the country or one province, and what is due before and after it. */
export const routes: Routes = {
  'GET /api-pro/school/org/getTimeAxis': ({ data }) => {
    const major = findMajor(data.majorId)
    const province = text(data.province)
    return ok(major && province !== WITHOUT_DATES ? [timeAxis(major, province)] : [])
  },
}
