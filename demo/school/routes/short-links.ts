/*
 * Resolves a short link to its record and a QR code for its target, for callers who bring a
 * `unionId`. Both routes share one handler, which reads only the link's id.
 */
import { shortLinks } from '../../data/short-links'
import { text } from '../../fields'
import { qrCode } from '../../qr-code'
import { ok, oneOf, Refusal, type Call, type Routes } from '../../topic'

function answer(call: Call) {
  if (!text(call.data.unionId)) throw new Refusal(500, '请在微信中打开')
  const link = oneOf(shortLinks, call.params.id, '短链不存在或已失效')
  // Takes `about` and `to` out of the answer; the target goes out only within the QR code, as a
  // full address.
  const { about: _, to, ...record } = link
  return ok({ ...record, qrCode: to && qrCode(call.origin + to) })
}

/** Links into WeChat; a promotion that one belongs to changes nothing here. */
export const routes: Routes = {
  'GET /scrm-api/short/link/getByShort/:id': answer,
  'GET /scrm-api/short/link/getByShort/:id/:promotionId': answer,
}
