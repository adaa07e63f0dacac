import { isUnanswered } from '@/calls/request-shop'
import { cache } from '@/runtime'
import type { Id } from '@/utils/ids'
import { getCity, type RegionNode } from './misc'
import { editAddress, getAddressDetail, getAddressList, type DeliveryAddress, type SavedAddress } from './user'

const KEPT_SECONDS = 7 * 24 * 3600

/** As a parcel bears it. */
export const fullAddress = ({ province, city, district, detail }: DeliveryAddress): string => province + city + district + detail

const PAGE = 20

async function findListed(fits: (address: DeliveryAddress) => boolean, page = 1): Promise<DeliveryAddress | undefined> {
  const { list } = (await getAddressList({ page, limit: PAGE })).data
  const found = list.find(fits)
  return found || list.length < PAGE ? found : findListed(fits, page + 1)
}

/** That address as it reads now, in place of one that is gone the default one, or none; rejects without an answer. */
export const findAddress = async (id: Id): Promise<DeliveryAddress | undefined> =>
  (Number(id) ? (await getAddressDetail(id)).data : null) ?? findListed(({ isDefault }) => isDefault)

/**
 * Saves an address, and returns its id. The shop makes one more each time that it is asked for a new one: where the answer gets
 * lost, the member's list tells whether it is there, and the next try changes that one.
 */
export function createAddressSaving(): (address: SavedAddress) => Promise<number> {
  let unanswered: SavedAddress | undefined
  let madeId = 0

  async function findMade({ address: place, ...own }: SavedAddress): Promise<number> {
    const wanted = fullAddress({ ...own, ...place })
    const made = await findListed((listed) => fullAddress(listed) === wanted && listed.realName === own.realName && listed.phone === own.phone)
    return made?.id ?? 0
  }

  return async (address) => {
    if (unanswered) madeId ||= await findMade(unanswered)
    const id = address.id || madeId
    try {
      const { data } = await editAddress({ ...address, id })
      return id || data.id
    } catch (refusal) {
      if (!id && isUnanswered(refusal)) unanswered = address
      throw refusal
    }
  }
}

/** Where the shop delivers to. It is large and hardly changes, so the phone keeps it for a week; `anew` asks for it all the same. */
export async function loadRegionTree({ anew = false } = {}): Promise<RegionNode[]> {
  const kept = !anew && cache.get<RegionNode[]>('cityList')
  if (kept) return kept
  const { data } = await getCity()
  if (data.length) cache.set('cityList', data, KEPT_SECONDS)
  return data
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
  const homes = below(province ? [province] : []).filter(
    (home) => (!city || home === city) && home.child?.some(({ name }) => detail.startsWith(name)),
  )
  const path = homes.length === 1 ? [province, homes[0], take(below(homes))] : [province, city]
  return { region: path.filter((node) => node !== undefined), detail }
}
