import { endpoint, type Flags, type Params } from '@/calls'
import type { Id } from '@/utils/ids'
import { readJson } from '@/utils/json'
import { rowsIn } from '@/utils/records'
import type { OfferedCourse } from './course-offer'
import { addressIn, type HandedFile } from './handed-files'

/** What the school's packages of materials are sorted by. */
export interface MaterialType {
  typeId: Id
  title: string
}

export interface MaterialPackage extends OfferedCourse {
  goodsName: string
  size?: number
  sizeUnit?: string
  /** How often it has been downloaded. */
  down?: number
  /** Empty unless the member owns it. */
  userId?: Id | null
  /** 1: claimed already. */
  freeGetStatus?: number
}

interface MaterialFile {
  materialId: Id
  materialName: string
  size?: number
  sizeUnit?: string
  downnum?: number
  /** The JSON text of a list, whose first entry tells where the file lies. */
  helpFile?: string | null
}

const reads = { isFreeGet: 'number', freeGetStatus: 'number' } as const

export const getTypes = endpoint<MaterialType[]>('GET', '/api-pro/school/course/material/getTypes')
export const getMaterialsByTypeId = endpoint<MaterialPackage[]>('GET', '/api-pro/school/course/material/getMaterialsByTypeId', { reads })
export const getMyMaterials = endpoint<MaterialPackage[]>('GET', '/api-pro/school/member/material/getMyMaterials', { reads })
const getFiles = endpoint<MaterialFile[]>('GET', '/api-pro/school/course/material/getMaterialFiles')

export const sizeOf = ({ size, sizeUnit }: Pick<MaterialFile, 'size' | 'sizeUnit'>): string => `${size || 0}${sizeUnit ?? ''}`

/** Empty where nothing tells it. */
export function linkIn(helpFile: MaterialFile['helpFile']): string {
  const [first] = rowsIn(readJson<{ link?: unknown }[]>(helpFile)) ?? []
  return addressIn(first?.link)
}

export const getMaterialFiles = async (params: Params, flags?: Flags): Promise<HandedFile[]> =>
  (rowsIn(await getFiles(params, flags)) ?? []).map((file) => ({
    materialId: file.materialId,
    name: file.materialName,
    link: linkIn(file.helpFile),
    size: sizeOf(file),
    downnum: file.downnum || 0,
  }))
