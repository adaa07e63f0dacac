import { standIn } from './stand-in'

interface MiniProgram {
  id: string
  /** The page that opens, with its query; secrets in it are nobody's to see. */
  path: string
  /** What the person goes there for. */
  about: string
}

/** Opens a mini program of another app on the phone. Nobody hears how that went. */
export async function launchMiniProgram({ id, about }: MiniProgram): Promise<void> {
  await standIn('miniProgram', { title: `打开小程序 ${id}`, content: about, answers: { opened: '打开后返回', cancelled: '取消' } })
}
