/*
 * Checks for three schools that the question about following the official account is listed
 * exactly when the school's settings hold an app id, so the two answers can't drift apart.
 */
import { expect, it } from 'vitest'
import { ask } from '../../testing'

it.each([[1184, true], [900, false], [600, false]])('school %i tells how to follow its official account: %s', async (orgId, hasOne) => {
  const get = async (route: string) => (await ask(`GET /api-pro/school/org/${route}`, {}, { orgId })).body.data
  const titles = (await get('help/list')).flatMap(({ orgHelpList }: { orgHelpList: { title: string }[] }) => orgHelpList.map(({ title }) => title))
  expect(titles.includes('怎样关注学校的公众号？')).toBe(hasOne)
  expect(Boolean((await get('getOrgInfo')).orgConfig.wechat_appid)).toBe(hasOne)
})
