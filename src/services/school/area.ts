import { endpoint, type Flags } from '@/calls/request'
import { position } from '@/runtime'
import type { Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'

/** A group of self-study specialties; these are asked for by its id. */
export interface ZkGroup {
  value: Id
  label: string
}

export interface ZkType {
  label: string
  children?: ZkGroup[]
}

export interface ZkProvince {
  value: Id
  label: string
  children?: ZkType[]
}

const getMajorTree = endpoint<{ children?: ZkProvince[] }[]>('GET', '/api-pro/school/org/zk/getMajorTree')
const getAddressInfo = endpoint<{ province: string }>('GET', '/api-pro/common/getAddressInfoByLngAndLat', { quiet: true })

/** The provinces where self-study is taught; undefined when they couldn't be loaded. */
export async function zKGetMajorTree(flags?: Flags): Promise<ZkProvince[] | undefined> {
  const { code, data } = await getMajorTree({}, flags)
  return code === 200 ? rowsIn(rowsIn(data)?.[0]?.children) : undefined
}

/** The name of the province where the phone is; undefined when that can't be found out. */
export async function locateProvince(): Promise<string | undefined> {
  const place = await position()
  if (!place) return undefined
  const { code, data } = await getAddressInfo({ ...place })
  return (code === 200 && data?.province) || undefined
}

/** Names differ in length: "湖南省" is the tree's "湖南". */
export const findProvince = (provinces: ZkProvince[], name: string): ZkProvince | undefined =>
  provinces.findLast(({ label }) => name.includes(label))
