import { filmUrls } from '../../data/films'
import { escapeHtml, number, text } from '../../fields'
import type { Call, Routes } from '../../topic'
import { webPage } from '../../web-page'
import { findLesson, hasReplay, liveStatusOf, ON_AIR, TO_COME, viewerRefusal, type Lesson } from '../lessons'
import { isOpen, withTicket } from '../tickets'

const film = (how: string): string => `<video src="${withTicket(filmUrls.listen.at(-1)!.playURL)}" autoplay playsinline ${how}></video>`

/** Many phones let no film with sound start by itself. */
const onAir = (): string => `${film('loop onplay="this.nextSibling.remove()"')}<button type="button" onclick="this.previousSibling.play()">开始观看</button>`

/** The same film for all: while a lesson is on the air nobody can stop it, and later it plays again. */
function shown(lesson?: Lesson): [title: string, about: string] {
  if (!lesson?.live) return ['直播间', '老师正在准备，请稍候。']
  if (hasReplay(lesson)) return ['直播回放', film('controls')]
  const status = liveStatusOf(lesson.live, lesson.course)
  return ['直播间', status === ON_AIR ? onAir() : status === TO_COME ? '直播还没有开始，请到时再来。' : '直播已经结束，没有回放。']
}

/** For who may have the lesson. */
function room(call: Call, id: unknown, viewer?: unknown) {
  const lesson = findLesson(number(id))
  const refusal = lesson && !isOpen(`${call.path}?ticket=${text(call.data.ticket)}`) && viewerRefusal(call, lesson)
  if (refusal) return webPage('直播间', `<p>${refusal}</p>`, 403)
  const [title, about] = shown(lesson)
  return webPage(`${title} ${escapeHtml(text(id))}`, `<p>${viewer === undefined ? '欢迎观看' : `${escapeHtml(text(viewer))} 已进入直播间`}</p><p>${about}</p>`)
}

/** The web pages of the services that carry live lessons. */
export const routes: Routes = {
  'GET /api/view/index': (call) => room(call, call.data.roomid, call.data.viewername),
  'GET /watch/:room': (call) => room(call, call.params.room),
  'GET /demo/replay': (call) => room(call, call.data.roomid, call.data.viewername),
}
