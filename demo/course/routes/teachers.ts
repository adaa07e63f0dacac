import type { School } from '../../data/schools'
import { teachers, type Teacher } from '../../data/teachers'
import { categoriesOf, findMajor, schoolOf } from '../../school/catalogue'
import { ok, pageOf, type Routes } from '../../topic'
import { teachersOf } from '../courses'

function teacherRow({ categories, ...teacher }: Teacher, school: School) {
  const majors = categoriesOf(school).filter(({ value }) => categories.includes(value)).flatMap((category) => category.majors)
  const names = new Set(majors.map(({ majorName }) => majorName))
  return { ...teacher, majorList: [...names].slice(0, 3).map((majorName) => ({ majorName })) }
}

export const routes: Routes = {
  'GET /api-pro/school/teacher/top/list': (call) => {
    const school = schoolOf(call)
    const major = findMajor(call.data.majorId)
    const staff = teachers.filter(({ categories }) => categories.some((value) => school.categories.includes(value)))
    return ok(pageOf(call, major ? teachersOf(major) : staff).map((teacher) => teacherRow(teacher, school)))
  },
}
