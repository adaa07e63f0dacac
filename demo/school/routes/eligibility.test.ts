/*
 * Reads an exam's conditions over the API, picks answers by name and checks the verdict for each
 * condition and as a whole. In the second row the same three years that suffice in the first fail,
 * because the education chosen asks for more.
 */
import { expect, it } from 'vitest'
import { ask } from '../../testing'

const PROJECT = '/api-pro/exam/project/'

interface Condition {
  conditionId: number
  contentList: { contentId: number; contentName: string }[]
}

it.each([
  [['本科', '土木工程', '满3年'], [1, 1, 1]],
  [['大专', '土木工程', '满3年'], [1, 1, 0]],
  [['中专及以下', '护理学', '满5年及以上'], [0, 0, 1]],
])('judges %j as %j', async (names, verdict) => {
  const { projectId, conditions } = (await ask(`GET ${PROJECT}getProject`, { specialtyId: 1101 })).body.data
  const selects = conditions.map(({ conditionId, contentList }: Condition, place: number) => ({
    conditionId, contentId: contentList.find(({ contentName }) => contentName === names[place])!.contentId,
  }))
  const { data } = (await ask(`POST ${PROJECT}applyQuery`, { projectId, selects })).body
  expect(data.results.map(({ pass }: { pass: number }) => pass)).toEqual(verdict)
  expect(data.pass).toBe(Number(!verdict.includes(0)))
  // Without the first selection, the refusal names the first condition.
  expect((await ask(`POST ${PROJECT}applyQuery`, { projectId, selects: selects.slice(1) })).body.msg).toBe('请选择最高学历')
})
