import { phone } from './phone'
import { standIn } from './stand-in'

interface ServiceChat {
  /** The school's account for customer service, and the link of its chat. */
  corpId: string
  url: string
  /** What the learner asks about, as the chat shows it. */
  card: { title: string; path: string; picture: string }
}

/** Opens WeChat on a chat with the customer service. Returns whether this phone's WeChat can. */
export async function openServiceChat({ corpId, url, card }: ServiceChat): Promise<boolean> {
  if (!phone.hasWechat) return false
  const outcome = await standIn('serviceChat', {
    title: `微信客服 ${corpId}`,
    content: `${url}\n消息卡片：${card.title}\n${card.path}`,
    picture: card.picture,
    answers: { opened: '打开后返回', failed: '无法打开', cancelled: '取消' },
  })
  return outcome !== 'failed'
}
