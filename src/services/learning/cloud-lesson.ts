import { downloadPlugin } from '@/runtime/download-plugin'
import type { IosTransfer } from '@/runtime/download-plugin'
import type { LocalVideo } from '@/runtime/video/CCView.vue'
import type { CloudVideo } from '@/services/course/video-cloud'
import type { Chapter, DownloadItem } from '@/store/records'

/** As the phone's system knows what the plugin has brought. */
function localVideo({ ccVideoId, videoId, chapterName }: Chapter, { iosCache, androidCache, definition }: DownloadItem): LocalVideo {
  const videoTitle = chapterName
  return iosCache ? { ...(iosCache as IosTransfer), videoTitle } : { videoId: String(ccVideoId || videoId), videoTitle, format: androidCache, definition }
}

/** What the player of the video cloud needs for a lesson; undefined where the phone's video plays it. */
export function cloudVideoOf(chapter: Chapter, kept?: DownloadItem): CloudVideo | undefined {
  const { ccVideoId, isLeader, serviceProvider } = chapter
  if (kept ? !kept.isNew : !ccVideoId || !downloadPlugin()) return undefined
  return { videoId: ccVideoId ?? '', isLeader, serviceProvider, playLocalVideoInfo: kept && localVideo(chapter, kept) }
}
