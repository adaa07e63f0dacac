import { endpoint, type Endpoint, type Flags, type Given } from './request'
import { NO_ANSWER } from './server'

interface Change<Data> extends Pick<Endpoint<Data>, 'reads' | 'needed' | 'isPrivate' | 'noCheckAuth'> {
  /** The service counts it once, however often it arrives: on a bad line it is repeated until there is an answer. */
  repeats?: boolean
}

/** Who has asked shows what has become of it. */
const SILENT = { noLoading: true, noPanel: true, noToast: true }

const LOGIN_OVER = [401, 406]

/**
 * A call to the school service that changes something, as a function of its parameters. It goes out once and shows nothing by
 * itself: it resolves with the answer's `data`, and rejects as `requestShop` does, with the service's words, which `useAction()`
 * shows. After a lost answer, which `isUnanswered()` tells, nobody knows whether it has worked. `flags`: those of an outbox.
 */
export const change =
  <Data = unknown>(method: 'GET' | 'POST' | 'PUT', path: string, { repeats, ...own }: Change<Data> = {}) =>
  async (params: Given = {}, flags: Flags = {}): Promise<Data> => {
    const reply = await endpoint<Data>(method, path, { ...own, ...SILENT, once: !repeats })(params, flags)
    const { code, msg, data } = reply
    if (code === 200 || code === 0) return data
    // Nobody hears of what a member has begun who is gone.
    if (code === 'fail') throw msg && NO_ANSWER
    throw LOGIN_OVER.includes(code!) ? { ...reply, code: 401 } : msg || '接口异常'
  }
