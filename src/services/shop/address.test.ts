import { expect, test } from 'vitest'
import { withoutRegion } from './address'

const districts = (...names: string[]) => names.map((name, cityId) => ({ name, cityId }))
const tree = [
  { name: '北京市', child: [{ name: '北京市', child: districts('朝阳区') }] },
  { name: '广东省', child: [{ name: '深圳市', child: districts('南山区') }, { name: '广州市', child: districts('天河区') }] },
  { name: '山西省', child: [{ name: '阳泉市', child: districts('郊区') }] },
]

test.each([
  ['广东省深圳市南山区幸福小区3栋', '幸福小区3栋'],
  ['深圳市南山区县城路1号', '县城路1号'],
  ['北京市朝阳区市场街2号', '市场街2号'],
  ['广东省深圳市天河区路1号', '天河区路1号'],
  ['郊区路8号', '郊区路8号'],
  ['幸福路广东省大厦', '幸福路广东省大厦'],
])('%s is %s within its region', (address, detail) => {
  expect(withoutRegion(address, tree)).toBe(detail)
})
