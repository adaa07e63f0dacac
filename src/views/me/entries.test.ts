/*
 * Compares the labels on an ordinary phone and school with those after one change, so that each
 * row names only what goes and what comes.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { config } from '@/config'
import { phone } from '@/runtime/phone'
import { useSchool } from '@/store/school'
import { menu, shortcuts } from './entries'

/**
 * A field left out keeps its ordinary value, as set in the defaults of `labelsOn`.
 */
interface Kind { isAuditHide?: number; siteType?: number; orgDeptId?: number; model?: typeof phone.model }

/** What there is on such a phone at such a school. */
function labelsOn({ isAuditHide = 0, siteType = 0, orgDeptId = 1184, model = 'Android' }: Kind = {}): string[] {
  // Empty storage and a new Pinia keep one case's school out of the next. `config` and `phone` are
  // shared objects that outlive a case, so both are set on each call.
  localStorage.clear()
  setActivePinia(createPinia())
  const school = useSchool()
  school.setIsAuditHide(isAuditHide)
  config.siteType = siteType
  school.setOrgDeptId(orgDeptId)
  phone.model = model
  return [...shortcuts(), ...menu()].map(({ label }) => label)
}

const FOR_SALE = ['我的订单', '我的优惠券', '我的收藏']

test.each<[string, Kind, { lacks?: string[]; adds?: string[] }]>([
  ['in review mode', { isAuditHide: 1 }, { lacks: [...FOR_SALE, '佣金推广'] }],
  ['an iPhone', { model: 'iPhone' }, { adds: ['我的学币'] }],
  ['a school without commissions', { orgDeptId: 966 }, { lacks: ['佣金推广'] }],
  ['a site for further education', { siteType: 1 }, { lacks: ['我的协议', '佣金推广', '帮助中心'], adds: ['我的发票'] }],
])('what is different on %s', (_, kind, { lacks = [], adds = [] }) => {
  // The ordinary labels are collected as strings first, before the second call changes the shared
  // settings. Both comparisons keep list order, so `lacks` and `adds` must follow it.
  const [ordinary, labels] = [labelsOn(), labelsOn(kind)]
  expect(ordinary.filter((label) => !labels.includes(label))).toEqual(lacks)
  expect(labels.filter((label) => !ordinary.includes(label))).toEqual(adds)
})
