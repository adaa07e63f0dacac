import { endpoint, type Flags, type Params } from '@/calls'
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
export const zKGetMajorTree = async (params?: Params, flags?: Flags): Promise<ZkProvince[]> =>
  rowsIn(rowsIn(await getMajorTree(params, flags))?.[0]?.children) ?? []
