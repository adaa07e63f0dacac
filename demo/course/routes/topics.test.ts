/*
 * Checks that topics and their plans stay within one major and one school, by reading a topic and
 * then its plans as the app does.
 */
import { expect, it } from 'vitest'
import { ask } from '../../testing'

const topicsOf = async (majorId: number, orgId?: number) =>
  (await ask('GET /api-pro/school/course/topic/list', { majorId }, orgId ? { orgId } : {})).body.data
const plansOf = async (topicId: number, orgId?: number) =>
  (await ask('GET /api-pro/school/course/topic/class/list', { topicId }, orgId ? { orgId } : {})).body.data

it('a topic belongs to one major of the school, and plans to one topic', async () => {
  const [topic, ...others] = await topicsOf(1101)
  expect(others).toEqual([])
  expect(new Set(topic.productList.map(({ majorId }: { majorId: number }) => majorId))).toEqual(new Set([1101]))
  const plans = await plansOf(topic.topicId)
  expect(plans.length).toBeGreaterThan(1)
  for (const { classCourseList } of plans) {
    for (const { price, productList } of classCourseList) {
      // A subject that is merely announced has no courses yet, so there is no first one to compare
      // its price with.
      if (productList.length) expect(productList[0]).toMatchObject({ majorId: 1101, salePrice: price })
    }
  }
  expect(await topicsOf(1201)).toEqual([])
  // The topic exists, but not for school 900; and no topic has the id 1.
  expect([await topicsOf(1101, 900), await plansOf(topic.topicId, 900), await plansOf(1)]).toEqual([[], [], []])
})
