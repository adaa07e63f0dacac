/*
 * Runs splitAddress over a small region tree and compares the names of the regions found, joined
 * by spaces, and what remains of the address.
 */
import { expect, test } from 'vitest'
import { splitAddress } from './address'

const districts = (...names: string[]) => names.map((name, index) => ({ name, cityId: index + 1 }))
/**
 * 城区 lies in two cities of 山西省 and 郊区 in one, so without a city only 郊区 can be placed.
 */
const tree = [
  { name: '北京市', child: [{ name: '北京市', child: districts('朝阳区') }] },
  { name: '广东省', child: [{ name: '深圳市', child: districts('南山区') }, { name: '广州市', child: districts('天河区') }] },
  { name: '山西省', child: [{ name: '阳泉市', child: districts('城区', '郊区') }, { name: '长治市', child: districts('城区') }] },
]

test.each([
  ['广东省深圳市南山区幸福小区3栋', '广东省 深圳市 南山区', '幸福小区3栋'],
  ['深圳市南山区县城路1号', '广东省 深圳市 南山区', '县城路1号'],
  ['北京市朝阳区市场街2号', '北京市 北京市 朝阳区', '市场街2号'],
  ['广东省深圳市天河区路1号', '广东省 深圳市', '天河区路1号'],
  ['山西省郊区路8号', '山西省 阳泉市 郊区', '路8号'],
  ['山西省城区路8号', '山西省', '城区路8号'],
  ['郊区路8号', '', '郊区路8号'],
  ['幸福路广东省大厦', '', '幸福路广东省大厦'],
])('%s lies in %s', (address, region, detail) => {
  const found = splitAddress(address, tree)
  expect({ ...found, region: found.region.map(({ name }) => name).join(' ') }).toEqual({ region, detail })
})
