import { leaveForeground, returnToForeground } from './lifecycle'
import { phone } from './phone'
import { standIn } from './stand-in'

export interface LiveRoom {
  roomId: string | number
  /** The account in the video cloud that the room belongs to. */
  accountId: string
  /** The name that the others in the room see. */
  userName: string
}

export interface LiveReplay extends LiveRoom {
  recordId: string | number
  password: string
}

/** 200: the plugin has shown it; any other code comes with the reason in `msg`. */
interface Shown {
  code: number
  msg: string
}

async function show(place: string): Promise<Shown> {
  leaveForeground()
  const outcome = await standIn('livePlayer', {
    title: '直播插件',
    content: place,
    answers: { shown: '观看后返回', refused: '拒绝进入' },
  })
  returnToForeground()
  return outcome === 'shown' ? { code: 200, msg: '' } : { code: 500, msg: '直播间人数已满，请稍后再试' }
}

/** The native plugin that shows live rooms and their replays over the app; undefined on a phone without it. */
export const livePlayer = (): { loginLive(room: LiveRoom): Promise<Shown>; loginReplay(replay: LiveReplay): Promise<Shown> } | undefined =>
  phone.plugins['dh-livePlayer'] ? { loginLive: ({ roomId }) => show(`直播间 ${roomId}`), loginReplay: ({ recordId }) => show(`回放 ${recordId}`) } : undefined
