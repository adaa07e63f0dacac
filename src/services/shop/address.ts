import { requestShop, shopRecord, shopRows } from '@/calls'
import { sendOnce } from '@/page'
import { cache } from '@/runtime'
import type { Id } from '@/utils/ids'

export interface DeliveryAddress {
  id: number
  realName: string
  phone: string
  province: string
  city: string
  district: string
  /** The district in the region tree; 0 when none. */
  cityId: number
  detail: string
  isDefault: boolean
}

/** `id` 0 makes a new one. */
export interface SavedAddress extends Pick<DeliveryAddress, 'id' | 'realName' | 'phone' | 'detail' | 'isDefault'> {
  address: Pick<DeliveryAddress, 'province' | 'city' | 'district' | 'cityId'>
}

const read = { isDefault: 'number', phone: 'text' } as const

export const getAddressList = shopRows<DeliveryAddress>('user/getAddressList', read)

/** By its `id`; null when it is gone. */
export const getAddressDetail = shopRecord<DeliveryAddress>('user/getAddressDetail', read)

const editAddress = (address: SavedAddress): Promise<{ id: number }> => requestShop.post('user/editAddress', { ...address })

export const setAddressDefault = (id: Id): Promise<unknown> => requestShop.post('user/setAddressDefault', { id })

export const delAddress = (id: Id): Promise<unknown> => requestShop.post('user/delAddress', { id })

export interface RegionNode {
  name: string
  child?: RegionNode[]
  /** Of a district. */
  cityId?: number
}

/** All provinces, with their cities and districts. */
const getCity = shopRows<RegionNode>('misc/getCity')

const KEPT_SECONDS = 7 * 24 * 3600

/** As a parcel bears it. */
export const fullAddress = ({ province, city, district, detail }: DeliveryAddress): string => province + city + district + detail

const PAGE = 20

async function findListed(fits: (address: DeliveryAddress) => boolean, page = 1): Promise<DeliveryAddress | undefined> {
  const list = await getAddressList({ pageNum: page, pageSize: PAGE })
  const found = list.find(fits)
  return found || list.length < PAGE ? found : findListed(fits, page + 1)
}

/** That address as it reads now, in place of one that is gone the default one, or none; rejects without an answer. */
export const findDeliveryAddress = async (id: Id): Promise<DeliveryAddress | undefined> =>
  (Number(id) ? await getAddressDetail({ id }) : null) ?? findListed(({ isDefault }) => isDefault)

/** Saves an address, and returns its id. The shop makes one more each time that it is asked for a new one. */
export async function saveAddress(address: SavedAddress): Promise<number> {
  const { address: place, ...own } = address
  if (own.id) return editAddress(address).then(() => own.id)
  let id = 0
  const isIt = (listed: DeliveryAddress): boolean =>
    fullAddress(listed) === fullAddress({ ...own, ...place }) && listed.realName === own.realName && listed.phone === own.phone
  const look = async (): Promise<number> => (await findListed(isIt))?.id ?? 0
  const send = async (): Promise<unknown> => ({ id } = await editAddress(address))
  await sendOnce(['address', address], { send, look, before: 0 })
  return id || look()
}

/** Where the shop delivers to. It is large and hardly changes, so the phone keeps it for a week; `anew` asks for it all the same. */
export async function loadRegionTree({ anew = false } = {}): Promise<RegionNode[]> {
  const kept = !anew && cache.get<RegionNode[]>('cityList')
  if (kept) return kept
  const regions = await getCity()
  if (regions.length) cache.set('cityList', regions, KEPT_SECONDS)
  return regions
}

const below = (nodes: RegionNode[]): RegionNode[] => nodes.flatMap(({ child }) => child ?? [])

interface PlacedAddress {
  /** Province, city and district as far as the address names them, or they follow from what it names. */
  region: RegionNode[]
  /** What remains behind them. */
  detail: string
}

/** Finds the region that an address begins with. A district alone isn't one: "郊区" begins many a street's name. */
export function splitAddress(address: string, provinces: RegionNode[]): PlacedAddress {
  let detail = address
  const take = (nodes: RegionNode[]): RegionNode | undefined => {
    const found = nodes.find(({ name }) => detail.startsWith(name))
    detail = detail.slice(found?.name.length ?? 0)
    return found
  }
  const named = take(provinces)
  const city = take(below(named ? [named] : provinces))
  const province = named ?? provinces.find(({ child }) => city && child?.includes(city))
  // Without its city a district may be one of several with that name.
  const homes = below(province ? [province] : []).filter((home) => (!city || home === city) && home.child?.some(({ name }) => detail.startsWith(name)))
  const path = homes.length === 1 ? [province, homes[0], take(below(homes))] : [province, city]
  return { region: path.filter((node) => node !== undefined), detail }
}
