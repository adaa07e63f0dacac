import { randomUUID } from 'node:crypto'
import { text } from '../../fields'
import { ok, Refusal, remember, type Routes } from '../../topic'
import { findVideo, refusalOf, urlsOf } from '../lessons'

/** Which film each opens, for whoever has it. */
const authorisations = remember('play authorisations', () => new Map<string, number>())

const definitions: Record<string, string> = { FD: '流畅', SD: '高清', HD: '超清' }

/** Films of the video cloud outside the app: somebody who may watch one can play it on a web page. */
export const routes: Routes = {
  'GET /api-pro/school/course/video/authCode': (call) => {
    const lesson = findVideo(call.data.videoId)
    const refusal = lesson ? refusalOf(call, lesson) : '视频不存在'
    if (refusal) throw new Refusal(500, refusal)
    const authorisation = randomUUID()
    authorisations(call).set(authorisation, lesson!.chapterId)
    return ok(authorisation)
  },

  'GET /demo/video-cloud/:videoId/definitions': (call) => {
    const lesson = findVideo(call.params.videoId)
    if (!lesson || authorisations(call).get(text(call.data.auth)) !== lesson.chapterId) throw new Refusal(403, '没有播放权限', 403)
    return ok(urlsOf(lesson).map(({ definition, playURL }) => ({ label: definitions[definition], playURL })))
  },
}
