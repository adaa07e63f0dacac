/*
 * Checks, through real requests to the demo service, what it tells about servers, schools,
 * notices, lives and covers. Values that are enciphered on the way are decrypted with the app's
 * own keys.
 */
import { expect, it } from 'vitest'
import { keys } from '../../../src/keys'
import { decryptAes, decryptDes } from '../../../src/runtime/ciphers'
import { courses } from '../../data/courses'
import { people } from '../../data/members'
import { address, ask, logIn } from '../../testing'

it('lists its servers, first the address that the caller uses', async () => {
  const { body } = await ask('GET /static/tavrel.jpg')
  const [first, second] = JSON.parse(decryptDes(body, keys.des))
  expect(first.url).toBe(address)
  // The second address has a path prefix; fetching a known route below it shows that the prefix is
  // served as well.
  expect((await fetch(`${second.url}/demo/outbox`)).ok).toBe(true)
})

it('sends the video-cloud accounts enciphered', async () => {
  const { orgConfig } = (await ask('GET /api-pro/school/org/getOrgInfo', { orgDeptId: 900 })).body.data
  expect(JSON.parse(decryptAes(orgConfig.quoteId, keys.aes, keys.aes))).toHaveLength(2)
})

it.each([
  ['getOrgInfo', { orgDeptId: 77 }],
  ['getOrgInfoByName', { orgName: '没有这所学校' }],
])('refuses an unknown school: %s', async (call, data) => {
  expect((await ask(`GET /api-pro/school/org/${call}`, data)).body).toEqual({ code: 500, msg: '机构不存在' })
})

// The order matters: unread at first, still unread after a post with a wrong secret, and read only
// after the right one. The refusal's code stands in the body.
it('remembers who has read the notice, for the app alone', async () => {
  const app = { s: 'httpapi', appid: keys.noticeAppId, appsecret: keys.noticeAppSecret, uid: 10001 }
  const read = async () => (await ask('GET /notice', { ...app, id: 9 })).body
  expect((await read()).data).toBeNull()
  expect((await ask('POST /notice', { ...app, id: 8, appsecret: 'guess' })).body.code).toBe(403)
  expect((await read()).data).toBeNull()
  await ask('POST /notice', { ...app, id: 8 })
  expect((await read()).data).toBeTruthy()
})

it('marks the lives that a learner has booked or that came with a package, to nobody else', async () => {
  const { user_id: userId, access_token: token } = await logIn('owner')
  // The userId is sent with or without a token, so a difference in the result comes from the token
  // alone.
  const booked = async (route: string, reader?: string): Promise<number[]> => {
    const { rows } = (await ask(route, { orgDeptId: 1184, majorId: 1101, userId, pageSize: 100 }, { token: reader })).body
    return rows.filter((row: { liveStatus: number }) => row.liveStatus === 3).map((row: { courseId: number }) => row.courseId)
  }
  const own = await booked('GET /api-pro/school/member/getMyLiveCourse', token)
  expect(own).toEqual(expect.arrayContaining([...people.owner.bookings, 110141]))
  const LIVES = 'GET /api-pro/school/course/selectLatelyLiveList'
  // Comparing whole arrays also demands that both routes give the lives in the same order.
  expect([await booked(LIVES, token), await booked(LIVES)]).toEqual([own, []])
})

it('draws a cover of its own for each course of an exam', async () => {
  const { data } = (await ask('GET /api-pro/school/course/tops', { majorId: 1101 })).body
  const drawn = await Promise.all(data.map(async ({ icon }: { icon: string }) => (await fetch(icon)).text()))
  expect(drawn.length).toBeGreaterThan(5)
  // The lettering is cut out first, because titles alone would make the covers differ. The check
  // on the length keeps an empty list from passing.
  expect(new Set(drawn.map((cover) => cover.replace(/<text.*text>/gs, ''))).size).toBe(drawn.length)
})

it('has every picture that a cover shows', async () => {
  // Keyed by picture, the map keeps the last course for each, so a shared picture is requested
  // once. The pattern wants one svg nested in another.
  const shown = new Map(courses.map(({ picture, courseId }) => [picture, courseId]))
  for (const id of shown.values()) expect((await ask(`GET /static/covers/${id}.svg`)).body).toMatch(/^<svg.*<svg.*<\/svg>\s*<\/svg>$/s)
})
