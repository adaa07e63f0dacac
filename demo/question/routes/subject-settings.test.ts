/*
 * Saves an order and visibility for one exam as a sample member, reads them back, and checks that
 * another exam and refused requests leave them alone.
 */
import { expect, it } from 'vitest'
import { ask, logIn } from '../../testing'

it('subjects keep the order and the visibility that a member gives them, for each exam', async () => {
  const { access_token: token } = await logIn('owner')
  const shown = async (specialtyId: number): Promise<[number, number][]> =>
    (await ask('GET /api-pro/school/member/mySubject/setting', { specialtyId }, { token })).body.data.map(
      ({ subjectId, isShow }: { subjectId: number; isShow: number }) => [subjectId, isShow],
    )
  const save = async (specialtyId: number, subjects: [number, number][]) => {
    const settings = subjects.map(([subjectId, isShow]) => ({ subjectId, isShow }))
    return (await ask('POST /api-pro/school/member/mySubject/status/update', { specialtyId, settings }, { token })).body
  }
  // Read before saving, to compare with afterwards.
  const others = await shown(1103)
  // An `isShow` of 1 means hidden here: 11013 and 11012 stay visible.
  const wanted: [number, number][] = [[11013, 0], [11011, 1], [11012, 0], [11014, 1]]
  expect((await save(1101, wanted)).code).toBe(200)
  expect(await shown(1101)).toEqual(wanted)
  expect(await shown(1103)).toEqual(others)

  // Subjects of another exam are none of this one.
  for (const none of [[], [[11011, 1], [11012, 1], [11013, 1], [11014, 1]], [[11031, 0]]] as [number, number][][]) {
    // Nothing sent, all four hidden, and a subject of another exam that is filtered out: in all
    // three cases no visible subject remains.
    expect(await save(1101, none)).toMatchObject({ code: 500, msg: '至少保留一个科目' })
  }
  // A refusal comes before anything is stored, so the earlier choice still holds.
  expect(await shown(1101)).toEqual(wanted)
  // Without a token the HTTP status itself is 401, unlike the refusals above, whose code is in the
  // body.
  expect((await ask('POST /api-pro/school/member/mySubject/status/update', { specialtyId: 1101, settings: [] })).status).toBe(401)
})
