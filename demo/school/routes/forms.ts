import { needMember } from '../../account/access'
import { saveMaterial } from '../../account/materials'
import { rememberOfMember, type Member } from '../../account/members'
import { courseRow, findCourse } from '../../course/courses'
import { owns } from '../../course/lessons'
import { studyForms, type Form } from '../../data/forms'
import { number, same } from '../../fields'
import { ok, Refusal, type Routes } from '../../topic'
import { linesOf, sendToOffice, valuesIn } from '../forms'

/** What a member has filled in for courses and packages, as JSON. */
const handedIn = rememberOfMember('study forms', () => new Map<number, unknown>())

/** A package has a form of its own, or none. Nobody else is asked for it. */
function formFor(member: Member, courseId: number): Form | undefined {
  const course = findCourse(courseId)
  return course && owns(member, course) ? studyForms[courseId] : undefined
}

const OF_CONTRACT = 1

/** The forms of the school's office. */
export const routes: Routes = {
  'GET /api-pro/school/member/courseForm/query': (call) => {
    const member = needMember(call)
    const courseId = number(call.data.courseId ?? call.data.cId)
    const form = formFor(member, courseId)
    return ok(form && !handedIn(member).has(courseId) ? { fId: form.id, content: JSON.stringify({ fields: form.fields }) } : {})
  },

  'POST /api-pro/school/member/material/save': (call) => {
    const member = needMember(call)
    const { dataType, dataId, formId, formJson } = call.data
    if (same(dataType, OF_CONTRACT)) {
      saveMaterial(member, call)
      return ok()
    }
    const courseId = number(dataId)
    const form = formFor(member, courseId)
    if (!form || !same(form.id, formId)) throw new Refusal(500, '表单不存在')
    const values = valuesIn(form.fields, formJson)
    // Its answer was lost, and it comes again. What has been corrected since reaches the office, too.
    if (handedIn(member).get(courseId) === formJson) return ok()
    handedIn(member).set(courseId, formJson)
    sendToOffice(call, member, `${courseRow(findCourse(courseId)!).courseName}：${form.name}`, linesOf(form.fields, values))
    return ok()
  },
}
