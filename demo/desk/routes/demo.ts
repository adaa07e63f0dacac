import { openSession } from '../../account/access'
import { addPersonLike, members } from '../../account/members'
import { outbox } from '../../account/sms'
import { PASSWORD, people, type Person, type Who } from '../../data/members'
import { schools } from '../../data/schools'
import { escapeHtml, same, text } from '../../fields'
import { proofLinks } from '../../learning/training'
import { toYuan } from '../../money'
import { unheard } from '../../shop/payments'
import { Refusal, Reply, type Call, type Routes } from '../../topic'
import { webPage } from '../../web-page'
import { accounts } from '../accounts'
import { deskEntry, fold, piles } from '../parts'
import { officeDesk, officeLinks } from './school-office'
import { invitations } from './schoolmates'
import { activityDesk, activityForms, activityLinks } from './shop-activities'
import { pickupForm, staffDesk } from './shop-staff'
import { strangersDesk, strangersLinks } from './strangers'

/** More of them nobody looks through. */
const SHOWN_MESSAGES = 20

/** Payments that the shop hasn't heard of, each with a button to let its notice through. */
const heldNotices = (call: Call): string[] =>
  unheard(call).map(({ orderNo, amount }) =>
    deskEntry('/demo/pay/notices', { orderNo }, `订单 ${orderNo}，￥${toYuan(amount)}`, 'answer', { send: '发送通知' }),
  )

const messages = (call: Call): string =>
  outbox(call)
    .slice(0, SHOWN_MESSAGES)
    .map(({ phone, text, time }) => `<li><small>${time}，${escapeHtml(phone)}</small><br>${escapeHtml(text)}</li>`)
    .join('')

const schoolLinks = schools.map(({ id, name, layout = 1 }) => `<li><a href="/mobile/?orgDeptId=${id}">${name}</a>，首页布局${layout}</li>`)

/** What people and tests need beside the app, and the web pages that the school's data links to. */
export const routes: Routes = {
  'GET /demo': (call) =>
    webPage(
      '演示学校',
      `<p>点一个人，就以其身份打开应用。在登录页，密码都是 <b>${PASSWORD}</b>；任意手机号都可以用短信验证码注册。</p>
<div class="desk"><section><h2>学员</h2>
${accounts(call)}
${fold('短信', `<ul>${messages(call) || '<li>还没有短信。发送验证码后刷新本页。</li>'}</ul>`, outbox(call).length)}
</section><section><h2>等待处理</h2>
${fold('门店核销', pickupForm)}
${piles({ ...officeDesk(call), ...staffDesk(call), 商家未收到的支付通知: heldNotices(call) })}
</section><section><h2>学校和链接</h2>
${piles({ 学校: schoolLinks, 学校发出的链接: officeLinks(call), 商城的页面: activityLinks(call), 学习证明: proofLinks(call), 给新访客的链接: strangersLinks(call) })}
</section><section><h2>同学和访客</h2>
${activityForms(call)}
${piles({ 模考大赛组队: invitations(call), ...activityDesk(call), ...strangersDesk(call) })}
<p><a href="/demo/tv">打开一台电视</a>，手机可以把课程投到上面。</p></section></div>
<script src="/static/desk.js"></script>`,
    ),

  // Only here does a phone have plugins, wallets, an App Store and televisions: they are played below this address.
  'GET /demo/phone': () => ({ plays: true }),

  // Opens the app as that person, by a link such as schools send.
  'GET /demo/people/:account': (call) => {
    const member = [...members(call).values()].find(({ account }) => same(account, call.params.account))
    if (!member) throw new Refusal(404, '没有这个人', 404)
    const { userId, orgDeptId, who } = member
    const { model } = call.data
    if (text(model)) {
      const { token } = openSession(call, { userId, deviceId: '', isIos: /iPhone|iPad/.test(text(model)) })
      return new Reply(302, '', { location: `/mobile/?${new URLSearchParams({ orgDeptId: String(orgDeptId), token })}` })
    }
    const { siteType = 0 }: Partial<Person> = who ? people[who] : {}
    // The phone's settings say which one it is, and those of the app its edition.
    return webPage(
      '正在打开应用',
      `<script>
const stored = (key) => JSON.parse(localStorage.getItem(key)) ?? {}
localStorage.setItem('config', JSON.stringify({ ...stored('config'), siteType: ${siteType} }))
location.replace('?' + new URLSearchParams({ model: stored('phone').model ?? navigator.userAgent }))
</script>`,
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
      `<p>您好！客服老师每天 9:00—21:00 接听电话、回复微信，号码就在客服卡片上。</p>
<p>您也可以在“帮助中心”的“意见反馈”里写下问题，答复会出现在“我的消息”里。</p><p><a href="/demo/activity">看看本月活动</a></p>`,
    ),

  'GET /demo/activity': () => webPage('考前冲刺月', '<p>活动期间，每晚七点半有免费直播答疑，欢迎在“近期直播”中预约。</p>'),

  'GET /demo/download': () => webPage('下载应用', '<p>当前已是最新版本。</p>'),
}
