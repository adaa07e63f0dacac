import { deviceId } from '../device'
import { phone } from '../phone'
import { standIn } from '../stand-in'

export { default as ChannelsPlayer } from './ChannelsPlayer.vue'

/** Who uses the phone, as its WeChat tells all of a company's apps; empty without WeChat. */
export const wechatUnionId = (): string => (phone.hasWechat ? `wx-${deviceId()}` : '')

/** A live stream of WeChat Channels. */
export interface ChannelsLive {
  feedId: string
  nonceId: string
}

/** What an account of WeChat Channels shows at the moment; undefined when nobody can tell. */
export const findChannelsLive = async (account: string): Promise<ChannelsLive | undefined> =>
  phone.hasWechat && account ? { feedId: `${account}-live`, nonceId: deviceId() } : undefined

/** Opens it in WeChat, and tells whether the visitor let it. */
export async function openChannelsLive(account: string, live?: ChannelsLive): Promise<boolean> {
  if (!phone.hasWechat) return false
  const content = live ? `直播 ${live.feedId}` : '没有查到正在进行的直播'
  const outcome = await standIn('channelsLive', { title: `打开视频号 ${account}`, content, answers: { opened: '观看后返回', cancelled: '取消' } })
  return outcome === 'opened'
}
