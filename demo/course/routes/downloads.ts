/*
 * Decides which lessons a member may keep on the phone, hands out the address of the whole film
 * and logs each download. Both the address and a new log entry must first pass keepable. The phone
 * then reports progress under the downloadId that the add route gave it.
 */
import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import { number, text } from '../../fields'
import { noteFilm } from '../../learning/learning'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { findLesson, findVideo, refusalOf, rightsTo, urlsOf, type Lesson } from '../lessons'
import { isFinal } from '../purchases'
import { wholeFilm } from '../whole-film'

/** What the phone has said of each download. */
const downloads = rememberOfMember('downloads', (): { downloadId: number; chapterId: number; status: number; logText: string }[] => [])

/** One that the member may keep on the phone. */
function keepable(call: Call, lesson: Lesson | undefined): Lesson {
  const member = needMember(call)
  // A trial is for watching only.
  const refusal = lesson ? refusalOf(call, { course: lesson.course }) : '视频不存在'
  // An unknown lesson and a refused course end here alike; past this line the lesson is certain.
  if (!lesson || refusal) throw new Refusal(500, refusal)
  // One final right is enough, even beside others that are not final yet.
  if (!rightsTo(member, lesson.course).some(isFinal)) throw new Refusal(500, '购买7天内不能下载')
  return lesson
}

/** Where its whole film lies. */
export function addressOf(lesson: Lesson): string {
  const [film] = urlsOf(lesson)
  if (!film) throw new Refusal(500, '视频还没有上传')
  return wholeFilm(film.playURL)
}

/** Lessons that are kept on the phone. */
export const routes: Routes = {
  'GET /api-pro/school/course/video/playSourceUrl': (call) => {
    const lesson = keepable(call, findVideo(call.data.videoId))
    noteFilm(needMember(call), lesson)
    return ok(addressOf(lesson))
  },

  'POST /api-pro/school/member/videoDownloadLog/add': (call) => {
    const { chapterId } = keepable(call, findLesson(number(call.data.chapterId)))
    const own = downloads(needMember(call))
    // Ids count per member: after two downloads the third gets id 3, which is also the new length
    // returned below.
    own.push({ downloadId: own.length + 1, chapterId, status: 0, logText: '' })
    return ok({ downloadId: own.length })
  },

  'POST /api-pro/school/member/videoDownloadLog/update': (call) => {
    const { downloadId, status, logText } = call.data
    // Looks only among the member's own downloads, so an id can't reach somebody else's entry.
    const known = downloads(needMember(call)).find((download) => download.downloadId === number(downloadId))
    if (!known) throw new Refusal(500, '下载记录不存在')
    Object.assign(known, { status: number(status), logText: text(logText) })
    return ok()
  },
}
