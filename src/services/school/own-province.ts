import { endpoint, type Flags, type Params, type Reply } from '@/calls/request'
import { position } from '@/runtime'
import { zKGetMajorTree, type ZkProvince } from './area'

const getAddressInfo = endpoint<{ province: string }>('GET', '/api-pro/common/getAddressInfoByLngAndLat', { quiet: true })

/** The provinces where self-study is taught, as a page asks for them. */
export async function listProvinces(_: Params, flags: Flags): Promise<Reply<ZkProvince[]>> {
  const rows = (await zKGetMajorTree(flags)) as ZkProvince[]
  return { code: rows ? 200 : 'fail', data: rows, rows }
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
