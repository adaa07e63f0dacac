import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { phone } from '@/runtime/phone'
import { useSchool } from '@/store/school'
import { menu, shortcuts } from './entries'

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
})

const everywhere = ['离线缓存', '我的消息', '我的课程', '收货地址', '设置']
const forSale = ['我的订单', '我的优惠券', '我的收藏']

test.each<[string, { isAuditHide?: number; siteType?: number; orgDeptId?: number; model?: typeof phone.model; more: string[] }]>([
  ['an Android phone', { more: [...forSale, '我的协议', '佣金推广', '帮助中心'] }],
  ['in review mode', { isAuditHide: 1, more: ['我的协议', '帮助中心'] }],
  ['an iPhone in review mode', { isAuditHide: 1, model: 'iPhone', more: ['我的学币', '我的协议', '帮助中心'] }],
  ['a school without commissions', { orgDeptId: 966, more: [...forSale, '我的协议', '帮助中心'] }],
  ['a site for further education', { siteType: 1, more: [...forSale, '我的发票'] }],
])('what there is on %s', (_, { isAuditHide = 0, siteType = 0, orgDeptId = 1184, model = 'Android', more }) => {
  const school = useSchool()
  school.setIsAuditHide(isAuditHide)
  school.setSiteType(siteType)
  school.setOrgDeptId(orgDeptId)
  phone.model = model
  const labels = [...shortcuts(), ...menu()].map(({ label }) => label)
  expect(labels.toSorted()).toEqual([...everywhere, ...more].toSorted())
})
