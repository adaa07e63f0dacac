import { endpoint, orNothing } from '@/calls'
import { downloadPlugin } from '@/runtime/download-plugin'
import { findSchool } from '@/services/school/school'
import type { DownloadItem } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

/** Nobody on the screen waits for any of these. */
const quiet = { quiet: true }

const getSourseUrl = endpoint<string | null>('GET', '/api-pro/school/course/video/playSourceUrl', quiet)
const videoDownloadLog = endpoint<{ downloadId: Id } | null>('POST', '/api-pro/school/member/videoDownloadLog/add', quiet)
const updateDownloadLog = endpoint('POST', '/api-pro/school/member/videoDownloadLog/update', quiet)

/** Whether it answers what everybody may ask: else a call that fails says nothing about its lesson. */
export const isSchoolThere = async (): Promise<boolean> => (await findSchool(useSchool().served)) !== undefined

const VIDEO_CLOUD = '3'
const SCHOOL = '1'

/** Where the whole file of a lesson can be fetched now; the address changes each time. */
export function askAddress({ videoId, ccVideoId }: DownloadItem): Promise<string | null> {
  const isInCloud = ccVideoId && (!videoId || downloadPlugin())
  return getSourseUrl(isInCloud ? { videoId: ccVideoId, serviceProvider: VIDEO_CLOUD } : { videoId, serviceProvider: SCHOOL })
}

const told = ({ selectCourseId, chapterId }: DownloadItem) => ({ courseId: selectCourseId, chapterId, userId: useSession().uid })

/** Opens the school's record of a download. */
export const logBegin = (item: DownloadItem): Promise<{ downloadId: Id } | null> => videoDownloadLog({ ...told(item), status: 0, logText: '' })

/** Without a text it has worked. */
export const logEnd = (item: DownloadItem, failure?: string): void =>
  void updateDownloadLog({ ...told(item), status: failure === undefined ? 1 : -1, logText: failure ?? '', downloadId: item.downloadId }).catch(orNothing)
