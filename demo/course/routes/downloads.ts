import { needMember } from '../../account/access'
import { rememberOfMember, type Member } from '../../account/members'
import { number, text } from '../../fields'
import { ok, Refusal, type Routes } from '../../topic'
import { findLesson, findVideo, rightsTo, urlsOf, type Lesson } from '../lessons'
import { isFinal } from '../purchases'
import { wholeFilm } from '../whole-film'

/** What the phone has said of each download. */
const downloads = rememberOfMember('downloads', (): { downloadId: number; chapterId: number; status: number; logText: string }[] => [])

/** One that the member may keep on the phone. */
function keepable(member: Member, lesson: Lesson | undefined): Lesson {
  if (!lesson) throw new Refusal(500, '视频不存在')
  const rights = rightsTo(member, lesson.course)
  if (!rights.length) throw new Refusal(500, '购买课程后，才能学习哦')
  if (!rights.some(isFinal)) throw new Refusal(500, '购买7天内不能下载')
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
}
