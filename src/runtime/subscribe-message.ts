import { standIn } from './stand-in'

interface MessageKind {
  /** Of the phone's message, as the school has registered it. */
  templateId: string
  name: string
}

/** Whether the school may send messages of that kind to the phone. */
export async function requestSubscribeMessage({ templateId, name }: MessageKind): Promise<boolean> {
  const outcome = await standIn('subscribeMessage', {
    title: '允许向你发送订阅消息？',
    content: `${name}\n${templateId}`,
    answers: { granted: '允许', refused: '不允许' },
  })
  return outcome === 'granted'
}
