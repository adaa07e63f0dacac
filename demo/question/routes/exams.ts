import { findMajor } from '../../school/catalogue'
import { ok, type Routes } from '../../topic'

const labels: Record<string, string> = {
  1: '章节练习',
  2: '顺序练习',
  3: '智能组卷',
  4: '历年真题',
  5: '模拟考试',
  6: '考前押题',
  7: '模考大赛',
  8: '刷题闯关',
  9: '定时考试',
  10: '智能评测',
  11: '高频错题',
}

/** Subjects for which the school has chosen other entries, in the order of their tiles; for one of them it has none yet. */
const chosen: Record<number, string[] | undefined> = {
  11012: ['5', '4', '1', '2'],
  11013: ['1'],
  11014: undefined,
  14012: ['1', '2', '4'],
}

const menuOf = (subjectId: number) =>
  (subjectId in chosen ? chosen[subjectId] : Object.keys(labels))?.map((dictValue) => ({ dictValue, dictLabel: labels[dictValue] }))

/** The question bank's menu. */
export const routes: Routes = {
  'GET /api-pro/exam/config/menu': ({ data }) =>
    ok(Object.fromEntries(findMajor(data.majorId)?.subjects.map(({ subjectId }) => [subjectId, menuOf(subjectId)]) ?? [])),
}
