import { escapeHtml, number, text } from '../../fields'
import type { Call, Routes } from '../../topic'
import { webPage } from '../../web-page'
import { findLesson, hasReplay, viewerRefusal } from '../lessons'

/** A lesson that is over plays again there, for who may have it. */
function room(call: Call, id: unknown, viewer?: unknown) {
  const lesson = findLesson(number(id))
  const refusal = lesson && viewerRefusal(call, lesson)
  if (refusal) return webPage('直播间', `<p>${refusal}</p>`, 403)
  const [title, about] = lesson && hasReplay(lesson) ? ['直播回放', '回放已经就绪，随时可以观看。'] : ['直播间', '老师正在准备，请稍候。']
  return webPage(
    `${title} ${escapeHtml(text(id))}`,
    `<p>${viewer === undefined ? '欢迎观看' : `${escapeHtml(text(viewer))} 已进入直播间`}</p><p>${about}</p>`,
  )
}

/** The web pages of the services that carry live lessons. */
export const routes: Routes = {
  'GET /api/view/index': (call) => room(call, call.data.roomid, call.data.viewername),
  'GET /watch/:room': (call) => room(call, call.params.room),
  'GET /demo/replay': (call) => room(call, call.data.roomid, call.data.viewername),
}
