/*
 * Lists a member's invoice rows, narrowed by two filters, and hands applying and cancelling to the
 * invoices module, whose refusals go out in place of the plain ok.
 */
import { same, text } from '../../fields'
import { ok, type Routes } from '../../topic'
import { needMember } from '../access'
import { applyForInvoice, cancelApplication, invoiceRows } from '../invoices'

/** Invoices for course orders. An answer can get lost: whoever asks again gets it again. */
export const routes: Routes = {
  'GET /api-pro/school/member/invoice/list': (call) => {
    const { applyStatus, orderNo } = call.data
    const rows = invoiceRows(needMember(call))
    // Both filters must hold. A missing applyStatus lets every state through, and a part of an
    // order number is enough.
    return ok(rows.filter((row) => (applyStatus === undefined || same(row.applyStatus, applyStatus)) && row.orderNo.includes(text(orderNo).trim())))
  },

  'POST /api-pro/school/member/invoice/apply': (call) => {
    applyForInvoice(needMember(call), call)
    return ok()
  },

  'POST /api-pro/school/member/invoice/cancel': (call) => {
    cancelApplication(needMember(call), call)
    return ok()
  },
}
