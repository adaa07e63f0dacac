import { phone } from './phone'
import { standIn } from './stand-in'

interface MiniProgram {
  id: string
  /** The page that opens, with its query; secrets in it are nobody's to see. */
  path: string
  /** What the person goes there for. */
  about: string
  /** Where the same can be seen without the mini program. */
  link?: string
}

/** Opens a mini program of another app on the phone, and tells whether the learner let it. Nobody hears what became of it there. */
export async function launchMiniProgram({ id, about, link }: MiniProgram): Promise<boolean> {
  if (!phone.hasWechat) return false
  const outcome = await standIn('miniProgram', { title: `打开小程序 ${id}`, content: about, link, answers: { opened: '打开后返回', cancelled: '取消' } })
  return outcome === 'opened'
}
