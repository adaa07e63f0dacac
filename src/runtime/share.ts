import type { ShareTarget } from './pages/types'
import { phone } from './phone'
import { standIn } from './stand-in'

export interface SharedLink {
  href: string
  title: string
  summary?: string
  imageUrl?: string
}

const places: Record<ShareTarget, string> = { chat: '发送给微信好友', timeline: '分享到微信朋友圈' }

/** Hands a link to the phone's sharing dialog. Rejects when it wasn't sent, also when the person thinks better of it. */
export async function shareLink(to: ShareTarget, { href, title, summary, imageUrl }: SharedLink): Promise<void> {
  if (!phone.hasWechat) throw new Error('not shared: no WeChat')
  const outcome = await standIn('share', {
    title: places[to],
    content: [title, summary, href].filter(Boolean).join('\n'),
    picture: imageUrl,
    // Whoever tries it out may have no secure server.
    link: href.replace(/^https?:/, location.protocol),
    answers: { sent: '发送', failed: '失败', cancelled: '取消' },
  })
  if (outcome !== 'sent') throw new Error(`not shared: ${outcome}`)
}
