import { endpoint, orNothing } from '@/calls'
import { position } from '@/runtime'
import { useLearner } from '@/store/learner'
import { sameId, type Id } from '@/utils/ids'
import { zKGetMajorTree, type ZkProvince } from './area'

const getAddressInfo = endpoint<{ province: string } | null>('GET', '/api-pro/common/getAddressInfoByLngAndLat', { quiet: true })

/** The name of the province where the phone is; undefined when that can't be found out. */
export async function locateProvince(): Promise<string | undefined> {
  const place = await position()
  const address = place && (await getAddressInfo({ ...place }).catch(orNothing))
  return address?.province || undefined
}

/** As the provinces' own list calls it; undefined when that can't be found out. */
export async function provinceName(id: Id): Promise<string | undefined> {
  const provinces = await zKGetMajorTree({}, { quiet: true }).catch(orNothing)
  return provinces?.find(({ value }) => sameId(value, id))?.label
}

/** The name of the province where somebody looks who hasn't chosen any: that of their specialty, else where the phone is. */
export function firstProvince(): Promise<string | undefined> {
  const { province } = useLearner()
  return province ? provinceName(province) : locateProvince()
}

/** Names differ in length: "湖南省" is the tree's "湖南". */
export const findProvince = (provinces: ZkProvince[], name: string): ZkProvince | undefined => provinces.findLast(({ label }) => name.includes(label))
