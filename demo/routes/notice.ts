/*
 * Records and reports, by user id, who has read a notice.
 */
import { text } from '../fields'
import { ok, Refusal, type Call, type Routes } from '../http'
import type { State } from '../state'
import { keys } from '../../src/keys'

/**
 * Checks the service first, then the app's credentials, then the user id, and returns that id for
 * the handler to use.
 */
function checkApp({ data }: Call, service: string): string {
  const { s, id, appid, appsecret } = data
  if (s !== 'httpapi' || text(id) !== service) throw new Refusal(404, '接口不存在')
  if (text(appid) !== String(keys.noticeAppId) || appsecret !== keys.noticeAppSecret) throw new Refusal(403, '应用未授权')
  const uid = text(data.uid)
  if (!uid) throw new Refusal(400, '缺少参数')
  return uid
}

/** An outside content service that remembers who has read the notice on fraud. */
export const noticeRoutes = (state: State): Routes => ({
  'GET /notice': (call) => {
    // Reading and recording go by different service numbers, here 9 and below 8.
    const uid = checkApp(call, '9')
    return ok(state.noticeRead.has(uid) ? { uid } : null)
  },

  'POST /notice': (call) => {
    state.noticeRead.add(checkApp(call, '8'))
    return ok()
  },
})
