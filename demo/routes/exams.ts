import { findMajor } from '../catalogue'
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
}
