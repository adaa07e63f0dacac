/*
 * Subscribes a member to one message for one exam and province, then asks again with either of the
 * two changed. The subscription has to be added first; both changed queries must come back empty,
 * which shows that neither part is ignored.
 */
import { expect, it } from 'vitest'
import { ask, logInLike } from '../../testing'

it('remembers a subscription for its exam and province alone', async () => {
  const { access_token: token } = await logInLike('learner')
  const subscribed = async (about: object): Promise<string[]> => {
    const { body } = await ask('POST /api-pro/school/member/subscribe/routine', { isSubscribe: 0, ...about }, { token })
    return body.data.map(({ name }: { name: string }) => name)
  }
  const about = { specialtyId: 1401, area: '湖南' }
  await ask('POST /api-pro/school/member/subscribe/add', { messageId: 1, ...about }, { token })
  expect(await subscribed(about)).toEqual(['报名开始提醒'])
  expect(await subscribed({ ...about, area: '湖北' })).toEqual([])
  expect(await subscribed({ ...about, specialtyId: 1101 })).toEqual([])
})
