import { cache } from '@/runtime'
import { getCity, type RegionNode } from './misc'
import type { DeliveryAddress } from './user'

const KEPT_SECONDS = 7 * 24 * 3600

/** As a parcel bears it. */
export const fullAddress = ({ province, city, district, detail }: DeliveryAddress): string => province + city + district + detail

/** Where the shop delivers to. It is large and hardly changes, so the phone keeps it for a week; `anew` asks for it all the same. */
export async function loadRegionTree({ anew = false } = {}): Promise<RegionNode[]> {
  const kept = !anew && cache.get<RegionNode[]>('cityList')
  if (kept) return kept
  const { data } = await getCity()
  if (data.length) cache.set('cityList', data, KEPT_SECONDS)
  return data
}

const below = (nodes: RegionNode[]): RegionNode[] => nodes.flatMap(({ child }) => child ?? [])

/**
 * What remains of an address behind its province, city and district, each of which may be missing. A district alone stays:
 * "郊区" begins many a street's name.
 */
export function withoutRegion(address: string, provinces: RegionNode[]): string {
  const leading = (nodes: RegionNode[]): RegionNode | undefined => nodes.find(({ name }) => address.startsWith(name))
  const cut = (node?: RegionNode): void => void (address = address.slice(node?.name.length))
  const province = leading(provinces)
  cut(province)
  const cities = below(province ? [province] : provinces)
  const city = leading(cities)
  cut(city)
  if (province || city) cut(leading(below(city ? [city] : cities)))
  return address
}
