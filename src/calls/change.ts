import { tellIfLate } from './late-changes'
import { endpoint, type Endpoint, type EndpointCall, type Flags, type Given } from './request'

interface Change<Data> extends Pick<Endpoint<Data>, 'reads' | 'needed' | 'isPrivate' | 'noCheckAuth' | 'wordless'> {
  /** The service counts it once, however often it arrives: on a bad line it is repeated until there is an answer. */
  repeats?: boolean
}

/** An endpoint that changes something: it goes out once. Its button shows that it is under way. */
export function change<Data = unknown>(method: 'GET' | 'POST' | 'PUT', path: string, { repeats, ...own }: Change<Data> = {}): EndpointCall<Data> {
  const ask = endpoint<Data>(method, path, { ...own, noLoading: true, once: !repeats })
  const call = (params?: Given, flags?: Flags): Promise<Data> => (flags?.quiet ? ask(params, flags) : tellIfLate(ask(params, flags)))
  return Object.assign(call, { whole: ask.whole })
}
