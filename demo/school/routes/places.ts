/*
 * Answers the list of provinces and guesses a province from coordinates, by the nearest seat in
 * the table.
 */
import { COUNTRY, provinceNames, provinceSeats } from '../../data/provinces'
import { number, same } from '../../fields'
import { ok, type Routes } from '../../topic'

function provinceAt(latitude: number, longitude: number): string {
  // Measures in degrees as on a flat map, not in kilometres, and so does the limit of 15 below. At
  // equal distance the earlier seat wins.
  const distance = ([, lat, lng]: (typeof provinceSeats)[number]): number => Math.hypot(lat - latitude, lng - longitude)
  const nearest = provinceSeats.reduce((best, seat) => (distance(seat) < distance(best) ? seat : best))
  // Farther off than any place in the country is from its capital.
  return distance(nearest) < 15 ? nearest[0] : ''
}

export const routes: Routes = {
  'GET /api-pro/common/selectDictDataByType': ({ data }) =>
    ok(same(data.dictType, 'sys_province_type') ? [...provinceNames, COUNTRY].map((dictLabel) => ({ dictLabel })) : []),

  'GET /api-pro/common/getAddressInfoByLngAndLat': ({ data }) => ok({ province: provinceAt(number(data.latitude), number(data.longitude)) }),
}
