import { addPersonLike, members } from '../../account/members'
import { outbox } from '../../account/sms'
import { PASSWORD, people, type Who } from '../../data/members'
import { schools } from '../../data/schools'
import { escapeHtml, same, text } from '../../fields'
import { proofLinks } from '../../learning/training'
import { toYuan } from '../../money'
import { unheard } from '../../shop/payments'
import { Refusal, type Call, type Routes } from '../../topic'
import { webPage } from '../../web-page'
import { prizeDesk } from './prizes'
import { officeDesk, officeLinks } from './school-office'
import { matesDesk } from './schoolmates'
import { activityDesk, activityLinks } from './shop-activities'
import { staffDesk } from './shop-staff'
import { strangersDesk, strangersLinks } from './strangers'

const table = (heads: string[], rows: string[][]): string => {
  const line = (tag: string, cells: string[]): string =>
    `<tr>${cells.map((cell) => `<${tag}>${escapeHtml(cell)}</${tag}>`).join('')}</tr>`
  return `<table>${line('th', heads)}${rows.map((row) => line('td', row)).join('')}</table>`
}

/** Payments that the shop hasn't heard of, each with a button to let its notice through. */
function heldNotices(call: Call): string {
  const rows = unheard(call).map(
    ({ orderNo, amount }) => `<li><form method="post" action="/demo/pay/notices"><input type="hidden" name="orderNo" value="${orderNo}">
订单 ${orderNo}，￥${toYuan(amount)} <button>发送通知</button></form></li>`,
  )
  return rows.length ? `<h2>商家未收到的支付通知</h2><ul>${rows.join('')}</ul>` : ''
}

/** What people and tests need beside the app, and the web pages that the school's data links to. */
export const routes: Routes = {
  'GET /demo': (call) => {
    const accounts = Object.values(people).map(({ account, phone, about }) => [account, phone || '—', about])
    const messages = outbox(call).map(({ phone, text, time }) => [time, phone, text])
    const links = schools.map(({ id, name, layout = 1 }) => `<li><a href="/mobile/?orgDeptId=${id}">${name}</a>，首页布局${layout}</li>`)
    return webPage(
      '演示学校',
      `<p><a href="/demo/tv">打开一台电视</a>，手机可以把课程投到上面。</p><h2>短信</h2>${messages.length ? table(['时间', '手机号', '内容'], messages) : '<p>还没有短信。发送验证码后刷新本页。</p>'}
${heldNotices(call)}
${officeDesk(call)}
${staffDesk(call)}
${prizeDesk(call)}
${matesDesk(call)}
${activityDesk(call)}
${strangersDesk(call)}
<h2>账号</h2><p>密码都是 <b>${PASSWORD}</b>。任意手机号都可以用短信验证码注册。</p>${table(['账号', '手机号', '说明'], accounts)}
<h2>学校</h2><p>在应用里打开：</p><ul>${links.join('')}</ul>
<h2>学校发出的链接</h2><ul>${[...officeLinks(call), ...activityLinks(call), ...proofLinks(call), ...strangersLinks(call)].join('')}</ul>`,
    )
  },

  'GET /demo/outbox': (call) => outbox(call).filter(({ phone }) => !text(call.data.phone) || same(phone, call.data.phone)),

  'POST /demo/people': (call) => {
    const who = text(call.data.like)
    if (!Object.hasOwn(people, who)) throw new Refusal(404, '没有这个人')
    return addPersonLike(members(call), who as Who, call.data.warned !== false)
  },

  'GET /demo/service': () =>
    webPage(
      '在线客服',
      '<p>您好，客服老师的工作时间为每天 9:00—21:00，请留下您的问题。</p><p><a href="/demo/activity">看看本月活动</a></p>',
    ),

  'GET /demo/activity': () => webPage('考前冲刺月', '<p>活动期间，每晚七点半有免费直播答疑，欢迎在“近期直播”中预约。</p>'),

  'GET /demo/download': () => webPage('下载应用', '<p>当前已是最新版本。</p>'),
}
