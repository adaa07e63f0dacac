/*
 * Follows a download from the right to keep a lesson to the bytes of its film. One member is tried
 * against lessons held under different rights, another has yet to sign, and then the address
 * handed out is fetched whole, in part, past its end and with altered tickets.
 */
import { expect, it } from 'vitest'
import { PASSWORD } from '../../data/members'
import { address, ask, askToken, logIn } from '../../testing'

const SOURCE = 'GET /api-pro/school/course/video/playSourceUrl'
const BEGIN = 'POST /api-pro/school/member/videoDownloadLog/add'

/**
 * Lesson 3 of course 110103 is 11010303; its video id is ten times that, 110103030.
 */
const lessonOf = (courseId: number, place: number): number => courseId * 100 + place

it('hands out the whole film of lessons that the member may keep, and its rest', async () => {
  const { account } = (await ask('POST /demo/people', { like: 'owner' })).body
  const { access_token: token } = await askToken({ grant_type: 'password', userName: account, password: PASSWORD })
  // Both routes must agree on each lesson, hence the pairs of equal codes.
  const answers = async (chapterId: number) => [
    (await ask(SOURCE, { videoId: chapterId * 10 }, { token })).body.code,
    (await ask(BEGIN, { chapterId }, { token })).body.code,
  ]
  // Theirs; bought three days ago; expired; somebody else's trial.
  const seen = await Promise.all([lessonOf(110103, 3), lessonOf(110404, 3), lessonOf(110405, 3), lessonOf(110203, 1)].map(answers))
  expect(seen).toEqual([[200, 200], [500, 500], [500, 500], [500, 500]])

  // Bought, and not signed for yet.
  const { access_token: unsigned } = await logIn('unsigned')
  expect((await ask(SOURCE, { videoId: lessonOf(130102, 3) * 10 }, { token: unsigned })).body.msg).toContain('签署协议')

  const { data } = (await ask(SOURCE, { videoId: lessonOf(110103, 3) * 10 }, { token })).body
  expect(data).toContain(address)
  const whole = await fetch(data)
  const size = Number(whole.headers.get('content-length'))
  const rest = await fetch(data, { headers: { range: `bytes=${size - 50}-` } })
  expect([whole.status, rest.status, (await rest.arrayBuffer()).byteLength]).toEqual([200, 206, 50])
  // Only the headers of the whole film were needed; cancelling the unread body frees its
  // connection.
  await whole.body?.cancel()
  // Bytes count from 0, so the last is size - 1 and a range from size on can't be satisfied.
  expect((await fetch(data, { headers: { range: `bytes=${size}-` } })).status).toBe(416)

  // A film without its ticket, with one of another film, and with one that says that it lasts longer.
  const [film, ticket] = data.split('?')
  const forged = [film, `${film}?ticket=0`, `${film.replace(/[\w-]+\.mp4/, 'any-360.mp4')}?${ticket}`, `${film}?${ticket.replace('=', '=9')}`]
  expect(await Promise.all(forged.map(async (address) => (await fetch(address)).status))).toEqual([403, 403, 403, 403])
})
