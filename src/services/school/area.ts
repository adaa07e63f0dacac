import { endpoint, type Flags } from '@/calls/request'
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

/** The provinces where self-study is taught; undefined when they couldn't be loaded. */
export async function zKGetMajorTree(flags?: Flags): Promise<ZkProvince[] | undefined> {
  const { code, data } = await getMajorTree({}, flags)
  return code === 200 ? rowsIn(rowsIn(data)?.[0]?.children) : undefined
}
