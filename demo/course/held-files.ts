import type { Course } from '../data/courses'
import { handouts, kilobytes, materialFiles } from '../data/lessons'
import { remember, type Call } from '../topic'
import { courseRow } from './courses'

/** What the files hold; a few courses have one of their own. */
const contents = import.meta.glob<string>('../data/handouts/**/*.*', { eager: true, query: '?url&inline', import: 'default' })

export const addressOf = ({ courseId }: Course, file: string): string => `/static/handouts/${courseId}/${file}`

/** As a data address. */
export const contentOf = ({ courseId }: Course, file: string): string | undefined =>
  contents[`../data/handouts/${courseId}/${file}`] ?? contents[`../data/handouts/${file}`]

/** How often each file of a lecture or a package of materials has been opened since the school was started, by its id. */
export const fileDownloads = remember('file downloads', () => new Map<number, number>())

export interface HeldFile {
  id: number
  name: string
  /** Empty for who doesn't own the course. */
  link: string
  kilobytes: number
  downloads: number
}

export function heldFiles(call: Call, course: Course, isOwner: boolean): HeldFile[] {
  const { courseId, courseType, subject, major } = course
  const named = courseType === 7 ? materialFiles.map(([part, file]) => [`${courseRow(course).courseName}：${part}`, file] as const) : handouts
  return named.map(([name, file], index) => {
    const id = courseId * 10 + index
    return {
      id,
      name: name.replace('{subject}', subject?.subjectName ?? major.majorName),
      link: isOwner ? addressOf(course, file) : '',
      kilobytes: kilobytes[file]!,
      downloads: (id % 97) + (fileDownloads(call).get(id) ?? 0),
    }
  })
}
