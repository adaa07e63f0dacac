/*
 * Keeps the stores where orders can be picked up, lists them by distance and draws a picture for
 * each. Orders and pre-orders use the same list to look up a store and to ask whether a member's
 * school offers pickup at all.
 */
import type { Member } from '../../account/members'
import { pickupStores } from '../../data/pickup-stores'
import { colours, drawn } from '../../drawing'
import { number } from '../../fields'
import { findSchool } from '../../school/catalogue'
import { page, Refusal, type Call, type Routes } from '../../topic'

/**
 * Ids follow the position in the data: the first store is 801 with the picture 801.svg. Orders
 * keep the id, so new stores belong at the end.
 */
const stores = pickupStores.map(([name, address, detailedAddress, latitude, longitude], index) => ({
  id: 801 + index,
  name,
  address,
  detailedAddress,
  latitude,
  longitude,
  image: `/static/stores/${801 + index}.svg`,
  phone: `0731-8800${1001 + index}`,
  dayTime: '09:00,18:00',
}))

type Store = (typeof stores)[number]

export const findStore = (id: unknown): Store | undefined => stores.find((store) => store.id === number(id))

/**
 * A member whose school isn't found has pickup too; only a school marked otherwise goes without.
 */
export const hasPickup = ({ orgDeptId }: Member): boolean => !findSchool(orgDeptId)?.withoutPickup

/** In metres. At this scale the earth is flat. */
function distanceTo({ latitude, longitude }: Store, from: { latitude: number; longitude: number }): number {
  // A degree of longitude shrinks away from the equator: at 60° it is half as long as one of
  // latitude.
  const width = Math.cos((latitude * Math.PI) / 180)
  return Math.round(111_195 * Math.hypot(latitude - from.latitude, (longitude - from.longitude) * width))
}

function storesFrom({ data }: Call) {
  const from = { latitude: number(data.latitude), longitude: number(data.longitude) }
  // Without a usable position, zero included, the stores come in the order of the data and carry
  // no distance.
  if (!from.latitude || !from.longitude) return stores
  // The sort works on the new array that map returns, so the shared list keeps its order.
  return stores.map((store) => ({ ...store, distance: distanceTo(store, from) })).sort((a, b) => a.distance - b.distance)
}

/** A shop front with its awning. */
function draw({ id }: Store): string {
  const [light, dark] = colours[id % colours.length]!
  // Seven stripes of 26 reach from 59 to 241, dark at both ends.
  const stripes = [0, 1, 2, 3, 4, 5, 6].map((at) => `<path fill="${at % 2 ? '#fff' : dark}" d="M${59 + at * 26} 70h26v44a13 13 0 0 1-26 0z"/>`)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 300"><path fill="${light}" opacity=".25" d="M0 0h300v300H0z"/>
<path fill="#fff" d="M70 90h160v150H70z"/><path fill="${light}" d="M88 146h74v56H88zM178 146h36v94h-36z"/>
<path fill="${dark}" d="M50 240h200v8H50z"/>${stripes.join('')}</svg>`
}

/** Where orders can be picked up; the nearest first, once the shop knows where the learner is. */
export const routes: Routes = {
  'GET /api-shop/front/store/storeListApi': (call) => page(call, storesFrom(call)),

  'GET /static/stores/:name': ({ params }) => {
    const store = findStore(params.name!.replace('.svg', ''))
    if (!store) throw new Refusal(404, '没有找到相关数据', 404)
    return drawn(draw(store))
  },
}
