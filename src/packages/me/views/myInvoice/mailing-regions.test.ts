/*
 * Loads the whole list once and checks it against fixed counts and against the places where names
 * or order were changed.
 */
import { expect, test } from 'vitest'
import { loadMailingRegions } from './mailing-regions'

test('invoices go to each city of the school’s table, also where there are no districts', async () => {
  const regions = await loadMailingRegions()
  const citiesOf = (name: string) => regions.find(({ label }) => label === name)!.children!.map(({ label }) => label)
  const cities = regions.flatMap(({ children }) => children!)
  expect([regions.length, cities.length]).toEqual([35, 368])
  expect(cities.filter(({ children }) => !children!.length)).toEqual([])
  expect([citiesOf('重庆市'), citiesOf('澳门')]).toEqual([['市辖区', '县'], ['澳门半岛', '氹仔岛', '路环岛', '路氹城']])
  // Positions 10 to 12 of the province: 莱芜市 has to stand right before 临沂市, which moves one place
  // down for it.
  expect(citiesOf('山东省').slice(10, 13)).toEqual(['日照市', '莱芜市', '临沂市'])
  for (const [province, city] of [['西藏自治区', '那曲地区'], ['河南省', '省直辖县级行政区划']] as const) expect(citiesOf(province)).toContain(city)
})
