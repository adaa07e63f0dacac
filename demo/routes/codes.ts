import { encodeQR } from 'qr'
import { needMember } from '../access'
import { schoolOf } from '../catalogue'
import { text } from '../fields'
import { ok, Refusal, type Routes } from '../topic'

/** Codes for posters. The school has no mini-program, so they open the page in the app, which learns who they are from. */
export const routes: Routes = {
  'GET /api-shop/front/misc/getQrcode': (call) => {
    const { userId } = needMember(call)
    const [id, path] = [text(call.data.id), text(call.data.path)]
    if (!id || !/^packages(\/\w+)+$/.test(path)) throw new Refusal(400, '参数校验失败')
    const shared = `id=${id}&spread=${userId}`
    // Only the shop's pages read a scene.
    const query = new URLSearchParams(path.startsWith('packages/shop/') ? { scene: shared } : shared)
    query.set('orgDeptId', String(schoolOf(call).id))
    const code = encodeQR(`${call.origin}/mobile/${path}?${query}`, 'svg').replace('<svg', '<svg width="490" height="490"')
    return ok({ code: `data:image/svg+xml;base64,${btoa(code)}` })
  },
}
