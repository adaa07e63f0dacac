/*
 * Checks who gets at which film of the video cloud, with a guest and an owner as viewers. A
 * session is opened first, and its id then goes along as sid with every request for a film.
 */
import { describe, expect, it } from 'vitest'
import { ask, logIn, type Sender } from '../../testing'

const SESSION = 'GET /api-pro/school/org/getCCSdkSid'
const AUTH = 'GET /api-pro/school/course/video/authCode'

/** Of a class whose lessons all lie in the video cloud. */
const idOf = (lesson: number): string => `cloud-${(110154 * 100 + lesson) * 10}`
/**
 * Lesson 1 becomes cloud-110154010 and lesson 14 cloud-110154140. The cast is needed because map
 * forgets how many there are.
 */
const [TRIAL, LOCKED, UNREADY] = [1, 6, 14].map(idOf) as [string, string, string]

const openSession = async (sender?: Sender): Promise<string> => (await ask(SESSION, { userid: 'demo-school-1184' }, sender)).body.data.sdkSid
const statusOf = async (videoId: string, sid: string): Promise<number> => (await ask(`GET /demo/video-cloud/${videoId}/film`, { sid })).status

describe('the video cloud', () => {
  it('opens to each session what its owner may watch', async () => {
    const { access_token: token } = await logIn('owner')
    const [guest, owner] = await Promise.all([openSession(), openSession({ token })])
    const seen = await Promise.all([guest, owner, 'none'].map((sid) => Promise.all([TRIAL, LOCKED].map((id) => statusOf(id, sid)))))
    // A row for each session (guest, owner, unknown) and in it first the trial lesson, then the
    // locked one. Without a known session even the trial stays shut.
    expect(seen).toEqual([[200, 403], [200, 200], [403, 403]])
    expect((await ask(`GET /demo/video-cloud/${LOCKED}`, { sid: guest })).status).toBe(403)
    // The owner passes the check of rights, so what comes back is the reason the film itself can't
    // be played yet.
    const { body } = await ask(`GET /demo/video-cloud/${UNREADY}/film`, { sid: owner })
    expect(body).toMatchObject({ msg: '视频正在转码，请稍后再来观看' })
  })

  it('knows the accounts of its schools and the common one', async () => {
    const codes = ['demo-platform', '3C9D82B1F06E4A5D', 'another'].map(async (userid) => (await ask(SESSION, { userid })).body.code)
    expect(await Promise.all(codes)).toEqual([200, 200, 500])
  })

  it('plays one film by its authorisation, which only those get who may watch it', async () => {
    const { access_token: token } = await logIn('owner')
    expect((await ask(AUTH, { videoId: LOCKED })).body.code).toBe(500)
    const { data: auth } = (await ask(AUTH, { videoId: LOCKED }, { token })).body
    // The authorisation is used as a sid. It is tied to one lesson, so it doesn't open even the
    // trial that a guest may watch.
    expect([await statusOf(LOCKED, auth), await statusOf(TRIAL, auth)]).toEqual([200, 403])
  })
})
