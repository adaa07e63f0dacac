import { watch } from 'vue'

/** What a sheet waits for before it leads on. Once it has been closed it leads nowhere: then this ends at once, with nothing. */
export const whileOpen = <Result>(isOpen: () => boolean, job: Promise<Result>): Promise<Result | undefined> =>
  Promise.race([job, new Promise<undefined>((resolve) => watch(isOpen, () => resolve(undefined), { once: true, flush: 'sync' }))])
