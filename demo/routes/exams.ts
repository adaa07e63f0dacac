import { needMember } from '../access'
import { findMajor } from '../catalogue'
import { same } from '../fields'
import { ok, type Routes } from '../topic'

/** Entries of the question-bank menu, in the order of its tiles. */
const menu = [
  ['1', '章节练习'], ['2', '顺序练习'], ['3', '智能组卷'], ['4', '历年真题'], ['5', '模拟考试'], ['6', '考前押题'],
  ['7', '模考大赛'], ['8', '刷题闯关'], ['9', '定时考试'], ['10', '智能评测'], ['11', '高频错题'],
].map(([dictValue, dictLabel]) => ({ dictValue, dictLabel }))

/** The question bank. */
export const routes: Routes = {
  'GET /api-pro/exam/config/menu': ({ data }) =>
    ok(Object.fromEntries(findMajor(data.majorId)?.subjects.map(({ subjectId }) => [subjectId, menu]) ?? [])),

  'POST /api-pro/exam/everyday/getData': (call) => {
    needMember(call)
    const subjects = findMajor(call.data.specialtyId)?.subjects ?? []
    const subject = subjects.find(({ subjectId }) => same(subjectId, call.data.subjectId)) ?? subjects[0]
    return ok(subject ?? null)
  },

  // The last chapter practice; who has begun no course has none.
  'GET /api-pro/exam/know/KnowledgeRecord/:majorId': (call) => {
    const member = needMember(call)
    const major = findMajor(call.params.majorId)
    const practised = member.courses.some(({ learnProcess }) => learnProcess > 0) && member.majorId === major?.majorId
    const subject = practised && major?.subjects[0]
    return ok(subject ? { ...subject, studyRate: 12, studyNum: 36, totalNum: 300 } : null)
  },
}
