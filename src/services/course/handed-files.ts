import { endpoint, orNothing } from '@/calls'
import type { Action } from '@/page'
import type { Id } from '@/utils/ids'
import { useLectureFiles, type LectureFile } from './lecture-files'

/** A file of a lecture or of a package of materials. Its `link` is empty for who may not open it. */
export interface HandedFile extends LectureFile {
  materialId: Id
  /** Such as 1.20MB. */
  size?: string
  /** How often it has been downloaded. */
  downnum?: number
}

/** Without the marks that only the first download needs. */
export const addressIn = (link: unknown): string => (typeof link === 'string' ? link.split('?', 1)[0]! : '')

const updateDownNum = endpoint('GET', '/api-pro/school/course/material/updateDownNum', { once: true })

/** Opens them and counts their downloads; `counted` may then show the new number. */
export const useHandedFiles = (counted: () => unknown): Action<[file: HandedFile]> =>
  useLectureFiles(async ({ materialId }) => {
    await updateDownNum({ materialId }, { quiet: true }).catch(orNothing)
    counted()
  })
