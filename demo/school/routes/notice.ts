import { keys } from '../../../src/keys'
import { text } from '../../fields'
import { ok, Refusal, remember, type Call, type Routes } from '../../topic'

/** Members who have read the notice on fraud. */
const readers = remember('notice readers', () => new Set<string>())

function checkApp({ data }: Call, service: string): string {
  const { s, id, appid, appsecret } = data
  if (s !== 'httpapi' || text(id) !== service) throw new Refusal(404, '接口不存在')
  if (text(appid) !== String(keys.noticeAppId) || appsecret !== keys.noticeAppSecret) throw new Refusal(403, '应用未授权')
  const uid = text(data.uid)
  if (!uid) throw new Refusal(400, '缺少参数')
  return uid
}

/** An outside content service. */
export const routes: Routes = {
  'GET /notice': (call) => {
    const uid = checkApp(call, '9')
    return ok(readers(call).has(uid) ? { uid } : null)
  },

  'POST /notice': (call) => {
    readers(call).add(checkApp(call, '8'))
    return ok()
  },
}
