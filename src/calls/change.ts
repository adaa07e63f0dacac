import { useSession } from '@/store/session'
import { LOGIN_DUE } from './refusals'
import { endpoint, type Endpoint, type Flags, type Given } from './request'
import { NO_ANSWER } from './server'

interface Change<Data> extends Pick<Endpoint<Data>, 'reads' | 'needed' | 'isPrivate' | 'noCheckAuth'> {
  /** The service counts it once, however often it arrives: on a bad line it is repeated until there is an answer. */
  repeats?: boolean
}

/** Who has asked shows what has become of it. */
const SILENT = { noLoading: true, noPanel: true, noToast: true }

/**
 * A call to the school service that changes something, as a function of its parameters. It goes out once and shows nothing by
 * itself: it resolves with the answer's `data`, and rejects as `requestShop` does, with the service's words, which `useAction()`
 * shows. Who isn't signed in is on the way to the login then, and hears nothing else. After a lost answer, which `isUnanswered()`
 * tells, nobody knows whether it has worked. `flags`: those of an outbox.
 */
export const change =
  <Data = unknown>(method: 'GET' | 'POST' | 'PUT', path: string, { repeats, ...own }: Change<Data> = {}) =>
  async (params: Given = {}, flags: Flags = {}): Promise<Data> => {
    const { code, msg, data } = await endpoint<Data>(method, path, { ...own, ...SILENT, once: !repeats })(params, flags)
    if (code === 200) return data
    // Nobody hears of what a member has begun who is gone.
    if (code === 'fail') throw msg && NO_ANSWER
    // It was cut off on its way.
    if (code === undefined && !msg) throw NO_ANSWER
    throw code === 406 || (code === 401 && !useSession().isLogin) ? LOGIN_DUE : msg || '接口异常'
  }
