/*
 * Builds small viewing pages from the room id and, where the route hands one on, the viewer's
 * name.
 */
import { escapeHtml, text } from '../fields'
import { webPage } from '../web-page'
import type { Routes } from '../topic'

/**
 * Only an undefined viewer gets the general welcome; an empty name still counts as one.
 */
const room = (title: string, number: unknown, viewer?: unknown) =>
  webPage(
    `${title} ${escapeHtml(text(number))}`,
    `<p>${viewer === undefined ? '欢迎观看' : `${escapeHtml(text(viewer))} 已进入直播间`}</p><p>老师正在准备，请稍候。</p>`,
  )

/** The web pages of the services that carry live lessons. */
export const routes: Routes = {
  'GET /api/view/index': ({ data }) => room('直播间', data.roomid, data.viewername),
  'GET /watch/:room': ({ params }) => room('直播间', params.room),
  'GET /demo/replay': ({ data }) => room('直播回放', data.roomid, data.viewername),
}
