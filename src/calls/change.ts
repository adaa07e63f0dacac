import { tellIfLate } from './left-pages'
import { wholeCall, type Endpoint, type Flags, type Given } from './request'

interface Change<Data> extends Pick<Endpoint<Data>, 'reads' | 'needed' | 'isPrivate' | 'noCheckAuth' | 'wordless'> {
  /** The service counts it once, however often it arrives: on a bad line it is repeated until there is an answer. */
  repeats?: boolean
}

/** An endpoint that changes something: it goes out once. Its button shows that it is under way. */
export function change<Data = unknown>(method: 'GET' | 'POST' | 'PUT', path: string, { repeats, ...own }: Change<Data> = {}) {
  const whole = wholeCall<Data>(method, path, { ...own, noLoading: true, once: !repeats })
  return async (params?: Given, flags?: Flags): Promise<Data> => {
    const sent = whole(params, flags)
    return (await (flags?.quiet ? sent : tellIfLate(sent))).data
  }
}
