/*
 * Lists the pickup stores, sorted by distance when the learner's position is known.
 */
import { findSchool } from '../catalogue'
import { number } from '../fields'
import type { Member } from '../members'
import { page, type Call, type Routes } from '../topic'
import { pickupStores } from '../data/pickup-stores'

/**
 * Ids count up from 801 in table order, so a row put in between shifts the ids of those after it.
 */
const stores = pickupStores.map(([name, address, detailedAddress, latitude, longitude], index) => ({
  id: 801 + index, name, address, detailedAddress, latitude, longitude,
  image: '/static/images/banners/7.svg',
  phone: `0731-8800${String(1001 + index)}`,
}))

type Store = (typeof stores)[number]

export const findStore = (id: unknown): Store | undefined => stores.find((store) => store.id === number(id))

/**
 * A school that isn't found counts as offering pickup too.
 */
export const hasPickup = ({ orgDeptId }: Member): boolean => !findSchool(orgDeptId)?.withoutPickup

/** In metres. At this scale the earth is flat. */
function distanceTo({ latitude, longitude }: Store, from: { latitude: number; longitude: number }): number {
  // Degrees of longitude shrink towards the poles: at latitude 60, a hundredth of a degree comes
  // to 556 metres instead of 1112.
  const width = Math.cos((latitude * Math.PI) / 180)
  return Math.round(111_195 * Math.hypot(latitude - from.latitude, (longitude - from.longitude) * width))
}

function storesFrom({ data }: Call) {
  const from = { latitude: number(data.latitude), longitude: number(data.longitude) }
  // A coordinate of 0 counts as unknown; the stores then keep their table order and have no
  // distance.
  if (!from.latitude || !from.longitude) return stores
  return stores.map((store) => ({ ...store, distance: distanceTo(store, from) })).sort((a, b) => a.distance - b.distance)
}

/** Where orders can be picked up; the nearest first, once the shop knows where the learner is. */
export const routes: Routes = {
  'GET /api-shop/front/store/storeListApi': (call) => page(call, storesFrom(call)),
}
