import { defineAsyncComponent, h, shallowRef, type Component, type SetupContext } from 'vue'
import { isAppThere } from './lifecycle'
import { log } from './log'
import NotFetched from './NotFetched.vue'

/** Between two tries for what nobody waits for, in ms. */
const PAUSE = 10_000

/** Fetches a part that nobody waits for, again and again until it is there. */
export async function untilFetched<Part>(load: () => Promise<Part>): Promise<Part> {
  try {
    return await load()
  } catch (error) {
    log.error('part', error)
    await new Promise((resolve) => setTimeout(resolve, PAUSE))
    return untilFetched(load)
  }
}

/** What still can't be fetched though the server answers is of a former release: the app has to start anew. */
export async function replaceFormerRelease(): Promise<void> {
  if (await isAppThere()) location.reload()
}

interface Options {
  /** It comes beside what the person looks at, and tries again by itself. */
  beside?: boolean
  /** Stands in its place until it is there, with the same properties, and `retry` once that has failed. */
  meanwhile?: Component
}

/** A component that is fetched when it is first drawn. Where that fails, its place offers to try again. */
export function whenNeeded<Part extends Component>(load: () => Promise<{ default: Part }>, { beside = false, meanwhile }: Options = {}): Part {
  const retry = shallowRef<() => void>()
  return defineAsyncComponent({
    loader: async () => (await (beside ? untilFetched(load) : load())).default,
    delay: 0,
    loadingComponent: (given: object, { slots }: Pick<SetupContext, 'slots'>) =>
      meanwhile ? h(meanwhile, { ...given, retry: retry.value }, slots) : retry.value && h(NotFetched, { onRetry: retry.value }),
    onError(error, again, _fail, tries) {
      log.error('part', error)
      if (tries > 1) void replaceFormerRelease()
      retry.value = () => {
        retry.value = undefined
        again()
      }
    },
  }) as unknown as Part
}
