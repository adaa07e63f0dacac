/*
 * Takes requests to try the platform and keeps them in the list shared through `trials`, newest
 * first.
 */
import { isMobile } from '../../../src/utils/account-rules'
import { dateTimeText } from '../../dates'
import { text } from '../../fields'
import { ok, Refusal, type Routes } from '../../topic'
import { trials } from '../trials'

const MOST = 100

export const routes: Routes = {
  'POST /consume2/common/addOrgfree': (call) => {
    const [name, phone, remark] = [call.data.name, call.data.phone, call.data.remark].map((field) => text(field).trim()) as [string, string, string]
    if (!name) throw new Refusal(500, '请输入你的姓名')
    if (!isMobile(phone)) throw new Refusal(500, '手机号不存在，请核对后重试')
    const all = trials(call)
    all.unshift({ name, phone, remark, time: dateTimeText(new Date()) })
    // New requests go in at the front, so shortening drops the oldest. Without the minimum, a
    // shorter list would be stretched with empty places.
    all.length = Math.min(all.length, MOST)
    return ok()
  },
}
