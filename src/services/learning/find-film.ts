import { isLoginDue, isRefused, orNothing, outcomeOf } from '@/calls'
import { downloadPlugin, type IosTransfer } from '@/runtime/download-plugin'
import { untilPlayedIsKnown } from '@/runtime/played'
import type { LocalVideo } from '@/runtime/video/CCView.vue'
import { refusal, type Viewer } from '@/services/course/chapters'
import { getVideoUrls, type PlayUrl } from '@/services/course/course-info'
import { definitionsOf, usualDefinition, type DefinitionOption } from '@/services/course/definitions'
import { COMMON_SERVICE, type CloudVideo } from '@/services/course/video-cloud'
import { openDownload } from '@/services/downloads/finished'
import { findDownload, videoKey } from '@/services/downloads/lists'
import type { Chapter, DownloadItem } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'

/** From where a lesson plays. */
export interface Film {
  /** Empty where only the video cloud has it. */
  src: string
  definition: string
  definitions: DefinitionOption[]
  /** What the player of the video cloud needs. */
  inCloud?: CloudVideo
  /** The school knows no address: the video cloud alone has it, or nobody yet. */
  isMissing?: boolean
  /** It can begin before the school has said where else it lies, or that it may not be watched. */
  said?: Promise<Film | NoFilm>
}

/** Why a lesson can't be watched. */
export interface NoFilm {
  reason: string
  /** It isn't for this learner: what plays goes on. */
  isRefused?: boolean
  /** The school has none of it yet. */
  isMissing?: boolean
  /** No answer came, or none before the learner has signed in again. */
  isUnheard?: boolean
}

/** What finding a film takes of the course that it belongs to. */
export interface FilmedCourse {
  /** As which the school is asked for its films. */
  studiedAs: Id
  viewer: Viewer
  /** The school is asked for each film that the learner taps, and says itself why they can't watch it. */
  schoolDecides?: boolean
  /** Only what lies on the phone can be watched, one lesson at a time, and the school neither tells nor hears anything. */
  isOffline?: boolean
}

interface Search extends FilmedCourse {
  /** The phone's video plays what lies in the video cloud too. */
  usesPhone: boolean
  say: (text: string) => void
  signIn: () => void
}

/** As the phone's system knows what the plugin has brought. */
function localVideo({ ccVideoId, videoId, chapterName }: Chapter, { iosCache, androidCache, definition }: DownloadItem): LocalVideo {
  const videoTitle = chapterName
  return iosCache ? { ...(iosCache as IosTransfer), videoTitle } : { videoId: String(ccVideoId || videoId), videoTitle, format: androidCache, definition }
}

/** What the player of the video cloud needs for a lesson; undefined where the phone's video plays it. */
function cloudVideoOf(chapter: Chapter, kept?: DownloadItem): CloudVideo | undefined {
  const { ccVideoId, isLeader, serviceProvider } = chapter
  if (kept ? !kept.isNew : !ccVideoId || !downloadPlugin()) return undefined
  return { videoId: ccVideoId ?? '', isLeader, serviceProvider, playLocalVideoInfo: kept && localVideo(chapter, kept) }
}

/** A lesson that lies on the phone has one definition. */
const onPhone = (playURL: string): Film => ({ src: playURL, definition: 'HD', definitions: [{ label: '超清', value: 'HD', playURL }] })

function filmIn(answer?: PlayUrl[] | null): Film {
  const urls = rowsIn(answer) ?? []
  const definitions = definitionsOf(urls)
  const usual = usualDefinition(definitions)
  return { src: usual?.playURL ?? urls[0]?.playURL ?? '', definition: usual?.value ?? urls[0]?.definition ?? '', definitions }
}

function ask({ ccVideoId, videoId, serviceProvider }: Chapter, courseId: Id): Promise<PlayUrl[] | null> {
  const asked = { userId: useSession().uid, videoId: ccVideoId || videoId, serviceProvider, courseId }
  return getVideoUrls(asked, { noLoading: true })
}

/** Where the phone's video finds a lesson. */
export const findAddress = async (chapter: Chapter, studiedAs: Id): Promise<Film> => filmIn(await ask(chapter, studiedAs).catch(orNothing))

async function askSchool(chapter: Chapter, { studiedAs, viewer, schoolDecides, signIn }: Search, inCloud?: CloudVideo): Promise<Film | NoFilm> {
  const { data, refusal: why } = await outcomeOf(ask(chapter, studiedAs))
  const found = filmIn(data)
  const film = { ...found, inCloud, isMissing: !why && !found.src }
  if (!why) return film.src || inCloud ? film : { reason: '视频暂时无法播放', isMissing: true }
  if (isLoginDue(why)) return { reason: why.text, isUnheard: true }
  if (!isRefused(why)) return inCloud ? film : { reason: '视频暂时无法播放', isUnheard: true }
  if (schoolDecides && !viewer.isLogin) {
    // Their login has lapsed, and the school takes them for somebody who owns nothing.
    signIn()
    return { reason: '', isUnheard: true }
  }
  const barrier = refusal(chapter, viewer)
  return { reason: why.text || barrier || '视频暂时无法播放', isRefused: barrier !== '' }
}

async function findOnline(chapter: Chapter, search: Search): Promise<Film | NoFilm> {
  if (!videoKey(chapter)) return { reason: '该视频没有上传' }
  const isAsked = untilPlayedIsKnown()
  if (isAsked) await isAsked
  const inCloud = cloudVideoOf(chapter)
  if (!inCloud) return askSchool(chapter, search)
  const film = { src: '', definition: '', definitions: [], inCloud }
  const isCommon = sameId(chapter.serviceProvider, COMMON_SERVICE)
  if (search.usesPhone) {
    const found = await askSchool(chapter, search)
    if ('src' in found) return { ...found, inCloud }
    // What the phone's video finds nowhere plays in the cloud all the same. Of the common service's the school may know nothing.
    return found.isMissing || (isCommon && !found.isUnheard) ? { ...film, isMissing: true } : found
  }
  if (isCommon) return film
  const said = askSchool(chapter, search, inCloud)
  return refusal(chapter, search.viewer) ? said : { ...film, inCloud: { ...inCloud, said }, said }
}

/** On the phone, over the line or in the video cloud. */
export async function findFilm(chapter: Chapter, search: Search): Promise<Film | NoFilm> {
  const kept = findDownload(chapter)
  if (kept && (await openDownload(kept))) return { ...onPhone(kept.videoPath!), inCloud: cloudVideoOf(chapter, kept) }
  if (search.isOffline) return { reason: kept ? '本地视频不存在' : '这节课没有下载哦', isRefused: true }
  if (kept && !search.schoolDecides) return { reason: '离线视频找不到' }
  if (kept) search.say('本地视频不存在，切换成在线播放')
  return findOnline(chapter, search)
}
