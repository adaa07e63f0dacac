/*
 * Serves small HTML pages beside the app, and JSON for tests. The start page shows accounts, sent
 * messages and links to the schools; the outbox route gives the same messages as data, and the
 * people route adds a member to sign in as. HTML pages go through `page`, and their data rows
 * through `table`.
 */
import { escapeHtml, same, text } from '../fields'
import { addPersonLike, members } from '../members'
import { outbox } from '../sms'
import { Refusal, Reply, type Routes } from '../topic'
import { PASSWORD, people, type Who } from '../data/members'
import { schools } from '../data/schools'

/**
 * Title and body are put in as they stand, so a caller has to escape plain text first; `table`
 * does that for its cells.
 */
const page = (title: string, body: string): Reply =>
  new Reply(
    200,
    `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
  body { max-width: 860px; margin: 0 auto; padding: 16px; font: 15px/1.6 system-ui, sans-serif; color: #2d3142 }
  table { width: 100%; border-collapse: collapse }
  th, td { padding: 6px; border-bottom: 1px solid #e5e7ee; text-align: left; vertical-align: top }
</style>
<h1>${title}</h1>
${body}
</html>`,
    { 'content-type': 'text/html;charset=UTF-8' },
  )

const table = (heads: string[], rows: string[][]): string => {
  // Heads and rows share this helper and its escaping, so a cell can only hold text: markup in it
  // would show as characters.
  const line = (tag: string, cells: string[]): string =>
    `<tr>${cells.map((cell) => `<${tag}>${escapeHtml(cell)}</${tag}>`).join('')}</tr>`
  return `<table>${line('th', heads)}${rows.map((row) => line('td', row)).join('')}</table>`
}

/** What people and tests need beside the app, and the web pages that the school's data links to. */
export const routes: Routes = {
  'GET /demo': (call) => {
    const accounts = Object.values(people).map(({ account, phone, about }) => [account, phone || '—', about])
    // The order of the values has to match the heads given to `table` below: time, phone, text.
    const messages = outbox(call).map(({ phone, text, time }) => [time, phone, text])
    const links = schools.map(({ id, name }) => `<li><a href="/mobile/?orgDeptId=${id}">${name}</a></li>`)
    return page(
      '演示学校',
      `<h2>短信</h2>${messages.length ? table(['时间', '手机号', '内容'], messages) : '<p>还没有短信。发送验证码后刷新本页。</p>'}
<h2>账号</h2><p>密码都是 <b>${PASSWORD}</b>。任意手机号都可以用短信验证码注册。</p>${table(['账号', '手机号', '说明'], accounts)}
<h2>学校</h2><p>在应用里打开：</p><ul>${links.join('')}</ul>`,
    )
  },

  'GET /demo/outbox': (call) => outbox(call).filter(({ phone }) => !text(call.data.phone) || same(phone, call.data.phone)),

  'POST /demo/people': (call) => {
    // `Object.hasOwn` accepts only names listed in `people`, not inherited ones such as
    // `toString`; the cast to `Who` below relies on that.
    const who = text(call.data.like)
    if (!Object.hasOwn(people, who)) throw new Refusal(404, '没有这个人')
    return addPersonLike(members(call), who as Who)
  },

  'GET /demo/service': () =>
    page(
      '在线客服',
      '<p>您好，客服老师的工作时间为每天 9:00—21:00，请留下您的问题。</p><p><a href="/demo/activity">看看本月活动</a></p>',
    ),

  'GET /demo/activity': () => page('考前冲刺月', '<p>活动期间，每晚七点半有免费直播答疑，欢迎在“近期直播”中预约。</p>'),

  'GET /demo/download': () => page('下载应用', '<p>当前已是最新版本。</p>'),
}
