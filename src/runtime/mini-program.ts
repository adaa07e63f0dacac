import { standIn } from './stand-in'

interface MiniProgram {
  id: string
  /** The page that opens, with its query; secrets in it are nobody's to see. */
  path: string
  /** What the person goes there for. */
  about: string
}

/** Opens a mini program of another app on the phone, and tells whether the learner let it. Nobody hears what became of it there. */
export async function launchMiniProgram({ id, about }: MiniProgram): Promise<boolean> {
  const outcome = await standIn('miniProgram', { title: `打开小程序 ${id}`, content: about, answers: { opened: '打开后返回', cancelled: '取消' } })
  return outcome === 'opened'
}
