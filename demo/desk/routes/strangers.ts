/*
 * Shows the desk what came of links that reached strangers, namely bound accounts and trial
 * requests, and builds the links themselves: registration, downloads, binding and short links. All
 * words and addresses pass through two small helpers that escape them, so callers hand over plain
 * text.
 */
import { members } from '../../account/members'
import { boundMembers, newBindingKey } from '../../account/wechat'
import { people } from '../../data/members'
import { schools } from '../../data/schools'
import { shortLinks } from '../../data/short-links'
import { escapeHtml } from '../../fields'
import { trials } from '../../school/trials'
import type { Call, Routes } from '../../topic'
import { webPage } from '../../web-page'

const PAGES = '/mobile/hybrid/html'

const inviter = people.otherSchool

/**
 * The address is escaped as well: its '&' becomes '&#38;', which the browser turns back when it
 * reads the attribute.
 */
const link = (address: string, words: string): string => `<li><a href="${escapeHtml(address)}">${escapeHtml(words)}</a></li>`

const plain = (line: string): string => `<li>${escapeHtml(line)}</li>`

/** What has come of links that strangers followed. */
export const strangersDesk = (call: Call): Record<string, string[]> => ({
  微信绑定: boundMembers(call).map(({ key, member }) => plain(`微信 ${key.slice(0, 6)}：${member.account || member.phone}`)),
  试用申请: trials(call).map(({ time, name, phone, remark }) => plain([time, name, phone, remark].filter(Boolean).join('，'))),
})

/** What schools and the platform send to people who don't know them yet. */
export function strangersLinks(call: Call): string[] {
  // The first of the inviter's schools is used; the cast promises that there is one.
  const [school] = inviter.schools as [number]
  // The user's number is looked up among the members by `who`; without such a member this throws.
  const { userId } = [...members(call).values()].find(({ who }) => who === 'otherSchool')!
  // Throws for an id that `schools` lacks, so the fixed 300 below has to stay in that list.
  const nameOf = (id: number): string => schools.find((other) => other.id === id)!.name
  // `newBindingKey` is called each time the list is built, so every showing asks for a key anew.
  return [
    link(`${PAGES}/register?orgDeptId=${school}&inviteeId=${userId}`, `${nameOf(school)}注册邀请（${inviter.nickname}）`),
    ...[school, 300].map((id) => link(`${PAGES}/download?orgDeptId=${id}`, `${nameOf(id)}下载`)),
    link(`${PAGES}/customer-app`, '客户管理APP下载'),
    link(`${PAGES}/call-app`, '呼叫中心APP下载'),
    link('/mobile/packages/exam/protrol/protrol', 'APP下载'),
    link(`${PAGES}/bind?orgDeptId=1184&key=${newBindingKey(call)}`, '绑定账号'),
    ...shortLinks.map(({ id, about }) => link(`/mobile/views/homes/index/index?id=${id}`, `短链：${about}`)),
    link(`${PAGES}/brand/pc`, '平台官网'),
  ]
}

export const routes: Routes = {
  'GET /demo/other-apps': () => webPage('下载应用', '<p>演示学校没有这个应用，这里什么也不会下载。</p>'),
}
