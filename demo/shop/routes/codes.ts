import { needMember } from '../../account/access'
import { findLesson, refusalOf } from '../../course/lessons'
import { withTicket } from '../../course/tickets'
import { number, text } from '../../fields'
import { qrCode } from '../../qr-code'
import { schoolOf } from '../../school/catalogue'
import { ok, Refusal, type Call, type Routes } from '../../topic'

/** The school has no mini-program, so its codes open the same page in the app, and live rooms on the web. */
function addressOf(call: Call, promoter: number): string {
  const [id, path, liveNo] = [text(call.data.id), text(call.data.path), text(call.data.liveNo)]
  const lesson = findLesson(number(liveNo))
  // The phone that scans it belongs to nobody whom the school knows.
  if (liveNo) return lesson && !lesson.trial && !refusalOf(call, lesson) ? withTicket(`/watch/${lesson.chapterId}`) : `/watch/${encodeURIComponent(liveNo)}`
  if (!id || !/^packages(\/\w+)+$/.test(path)) throw new Refusal(400, '参数校验失败')
  const shared = new URLSearchParams({ id, spread: String(promoter) })
  // Only the shop's pages read a scene.
  const query = new URLSearchParams(path.startsWith('packages/shop/') ? { scene: String(shared) } : shared)
  query.set('orgDeptId', String(schoolOf(call).id))
  return `/mobile/${path}?${query}`
}

/** Codes to scan: what opens learns who has shared it. */
export const routes: Routes = {
  'GET /api-shop/front/misc/getQrcode': (call) => {
    const { userId } = needMember(call)
    return ok({ code: qrCode(call.origin + addressOf(call, userId)) })
  },
}
