import { randomUUID } from 'node:crypto'
import { COMMON_ACCOUNT } from '../../../src/cloud-account'
import { findMember } from '../../account/access'
import { members } from '../../account/members'
import { knowledgePoints, soundUrls } from '../../data/films'
import { text } from '../../fields'
import { noteFilm } from '../../learning/learning'
import { findSchool, schoolOf } from '../../school/catalogue'
import { ok, Refusal, remember, Reply, type Call, type Routes } from '../../topic'
import { findVideo, nameOf, refusalFor, refusalOf, urlsOf, type Lesson } from '../lessons'
import { withTicket } from '../tickets'
import { addressOf } from './downloads'

const SESSION_SECONDS = 3600

interface CloudSession {
  /** In ms. */
  ends: number
  schoolId: number
  /** Missing for a guest. */
  userId?: number
  /** The only lesson that it opens. */
  chapterId?: number
}

/** In the video cloud, by session id. */
const cloudSessions = remember('cloud sessions', () => new Map<string, CloudSession>())

function openSession(call: Call, chapterId?: number): string {
  const id = randomUUID()
  const ends = Date.now() + SESSION_SECONDS * 1000
  cloudSessions(call).set(id, { ends, schoolId: schoolOf(call).id, userId: findMember(call)?.userId, chapterId })
  return id
}

/** The definitions, as learners know them from the school's own player. */
const named: Record<string, { desp: string; quality: number }> = {
  FD: { desp: '流畅', quality: 10 },
  LD: { desp: '标清', quality: 15 },
  SD: { desp: '高清', quality: 20 },
  HD: { desp: '超清', quality: 30 },
}

/** The lesson that a call to the video cloud names, which its session has to open. */
function openedLesson(call: Call): Lesson {
  const lesson = findVideo(call.params.videoId)
  if (!lesson) throw new Refusal(404, '视频不存在', 404)
  const session = cloudSessions(call).get(text(call.data.sid))
  if (!session || session.ends < Date.now()) throw new Refusal(403, '会话已过期，请重新打开', 403)
  const { schoolId, userId, chapterId = lesson.chapterId } = session
  const member = members(call).get(userId ?? 0)
  const refusal = chapterId === lesson.chapterId ? refusalFor(findSchool(schoolId)!, member, lesson) : '视频不存在'
  if (refusal) throw new Refusal(403, refusal, 403)
  noteFilm(member, lesson)
  return lesson
}

/** Sessions of the video cloud, and the cloud itself, which only its player and the download plugin talk to. */
export const routes: Routes = {
  'GET /api-pro/school/org/getCCSdkSid': (call) => {
    const account = text(call.data.userid)
    if (account !== COMMON_ACCOUNT && !/^demo-(platform|school-\d+)$/.test(account)) throw new Refusal(500, '账号不存在')
    return ok({ sdkSid: openSession(call), expire: SESSION_SECONDS })
  },

  'GET /api-pro/school/course/video/authCode': (call) => {
    const lesson = findVideo(call.data.videoId)
    const refusal = lesson ? refusalOf(call, lesson) : '视频不存在'
    if (!lesson || refusal) throw new Refusal(500, refusal)
    return ok(openSession(call, lesson.chapterId))
  },

  'GET /demo/video-cloud/:videoId/film': (call) => {
    const lesson = openedLesson(call)
    const urls = urlsOf(lesson)
    const sound = soundUrls[lesson.film]
    if (!urls.length) throw new Refusal(409, '视频正在转码，请稍后再来观看', 409)
    return {
      title: nameOf(lesson),
      definitions: urls.map(({ definition, playURL }) => ({ ...named[definition], url: withTicket(playURL) })),
      audio: sound && withTicket(sound),
      knowledge: knowledgePoints[lesson.film] ?? [],
    }
  },

  'GET /demo/video-cloud/:videoId': (call) => new Reply(302, '', { location: addressOf(openedLesson(call)) }),
}
