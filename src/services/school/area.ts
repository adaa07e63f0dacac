import { endpoint, type Flags, type Params, type Reply } from '@/calls'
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

/** The provinces where self-study is taught. */
export async function zKGetMajorTree(params?: Params, flags?: Flags): Promise<Reply<ZkProvince[]>> {
  const reply = await getMajorTree(params, flags)
  const rows = rowsIn(rowsIn(reply.data)?.[0]?.children) ?? []
  return { ...reply, data: rows, rows }
}
