import { randomUUID } from 'node:crypto'
import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { number, text } from '../../fields'
import { ok, Refusal, remember, Reply, type Routes } from '../../topic'
import { findLesson, findVideo, rightsTo, urlsOf, type Lesson } from '../lessons'
import { isFinal } from '../purchases'

const SESSION_SECONDS = 3600

/** What the phone has said of each download. */
const downloads = rememberOfMember('downloads', (): { downloadId: number; chapterId: number; status: number; logText: string }[] => [])

/** In the video cloud, until when each session holds. */
const cloudSessions = remember('cloud sessions', () => new Map<string, number>())

/** One that the member may keep on the phone. */
function keepable(member: Member, lesson: Lesson | undefined): Lesson {
  if (!lesson) throw new Refusal(500, '视频不存在')
  const rights = rightsTo(member, lesson.course)
  if (!rights.length) throw new Refusal(500, '购买课程后，才能学习哦')
  if (!rights.some(isFinal)) throw new Refusal(500, '购买7天内不能下载')
  return lesson
}

/** Where its whole film lies; the address changes each time. */
function addressOf(lesson: Lesson): string {
  const [film] = urlsOf(lesson)
  if (!film) throw new Refusal(500, '视频还没有上传')
  return `${film.playURL.replace('/videos/', '/videos/whole/').replace('/paced/', '/')}?ticket=${randomUUID()}`
}

/** Lessons that are kept on the phone. */
export const routes: Routes = {
  'GET /api-pro/school/course/video/playSourceUrl': (call) => ok(addressOf(keepable(needMember(call), findVideo(call.data.videoId)))),

  'POST /api-pro/school/member/videoDownloadLog/add': (call) => {
    const member = needMember(call)
    const { chapterId } = keepable(member, findLesson(number(call.data.chapterId)))
    const own = downloads(member)
    own.push({ downloadId: own.length + 1, chapterId, status: 0, logText: '' })
    return ok({ downloadId: own.length })
  },

  'POST /api-pro/school/member/videoDownloadLog/update': (call) => {
    const { downloadId, status, logText } = call.data
    const known = downloads(needMember(call)).find((download) => download.downloadId === number(downloadId))
    if (!known) throw new Refusal(500, '下载记录不存在')
    Object.assign(known, { status: number(status), logText: text(logText) })
    return ok()
  },

  'GET /api-pro/school/org/getCCSdkSid': (call) => {
    needMember(call)
    if (!/^demo-(platform|school-\d+)$/.test(text(call.data.userid))) throw new Refusal(500, '账号不存在')
    const sdkSid = randomUUID()
    cloudSessions(call).set(sdkSid, Date.now() + SESSION_SECONDS * 1000)
    return ok({ sdkSid, expire: SESSION_SECONDS })
  },

  // The video cloud itself, which the download plugin talks to.
  'GET /demo/video-cloud/:videoId': (call) => {
    const lesson = findVideo(call.params.videoId)
    if (!lesson) throw new Refusal(404, '视频不存在', 404)
    if (!((cloudSessions(call).get(text(call.data.sid)) ?? 0) > Date.now())) throw new Refusal(403, '会话已过期', 403)
    return new Reply(302, '', { location: addressOf(lesson) })
  },
}
