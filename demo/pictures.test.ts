/*
 * Uploads pictures over HTTP as logged-in members and checks by status code who may fetch them
 * back. Uploads carry a bearer token, whereas pictures are fetched with the cookie that a user
 * request sets, or with none. The first test follows one account from upload through token renewal
 * to cancellation, so its steps build on each other.
 */
import { expect, it } from 'vitest'
import { address, ask, askToken, logInLike } from './testing'

async function upload(token: string): Promise<string> {
  const body = new FormData()
  // Fifty zero bytes will do, since storePicture goes by the declared type and the size.
  body.append('multipart', new File([new Uint8Array(50)], 'card.png', { type: 'image/png' }))
  const answer = await fetch(`${address}/api-shop/front/upload/image`, { method: 'POST', headers: { authorization: `Bearer ${token}` }, body })
  return (await answer.json()).data.url
}

/** What a browser keeps once the app has read whose login it holds. */
async function cookieOf(token: string): Promise<string> {
  const answer = await fetch(`${address}/api-shop/front/user`, { headers: { authorization: `Bearer ${token}`, 'admin-token': token } })
  return answer.headers.get('set-cookie')!.split(';')[0]!
}

it('the picture of an identity card opens to its member and the school’s office, for as long as there is the account', async () => {
  const [own, other] = await Promise.all([logInLike('owner'), logInLike('owner')])
  const picture = await upload(own.access_token)
  const statusFor = async (cookie = '', url = picture) => (await fetch(url, { headers: { cookie } })).status
  const atOffice = picture.replace('/static/upload/', '/demo/office/pictures/')
  const [ownCookie, otherCookie] = [await cookieOf(own.access_token), await cookieOf(other.access_token)]
  expect([await statusFor(ownCookie), await statusFor(), await statusFor(otherCookie), await statusFor('', atOffice)]).toEqual([200, 403, 403, 200])

  // Nobody shows what is another's.
  await ask('POST /api-shop/front/user/edit', { nickname: '别人', avatar: picture }, { token: other.access_token })
  // showPicture marks an upload only for its own userId, so this stays 403.
  expect(await statusFor()).toBe(403)

  const renewed = await askToken({ grant_type: 'refresh_token', refresh_token: own.refresh_token })
  // The cookie dates from before the renewal and must still lead to the same member.
  expect(await statusFor(ownCookie)).toBe(200)
  const face = await upload(renewed.access_token)
  await ask('POST /api-shop/front/user/edit', { nickname: '自己', avatar: face }, { token: renewed.access_token })
  expect(await statusFor('', face)).toBe(200)

  expect((await ask('GET /api-shop/front/user/cancel', {}, { token: renewed.access_token })).body.code).toBe(200)
  // 404 rather than 403: the entries are gone, and sendPicture looks for one before it asks who is
  // viewing.
  expect([await statusFor(ownCookie), await statusFor('', atOffice), await statusFor('', face)]).toEqual([404, 404, 404])
})

it('who has signed out sees none of their pictures', async () => {
  const { access_token: token } = await logInLike('owner')
  const [picture, cookie] = [await upload(token), await cookieOf(token)]
  await ask('DELETE /auth/token/logout', {}, { token })
  // 403 rather than 404: the upload is still there, but the cookie no longer leads to its owner.
  expect((await fetch(picture, { headers: { cookie } })).status).toBe(403)
})
