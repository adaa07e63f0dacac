/**
 * Starts the app where there is no network: it keeps one release whole, as far as the learner can use it there. A new release
 * comes beside the former one, which goes once no tab uses it any more. All other requests go their way.
 */

export {}

/** By the build: the start page, and the addresses of what comes with it. */
declare const RELEASE: { name: string; page: string; files: string[] }

interface Lasting extends Event {
  waitUntil(work: Promise<unknown>): void
}

interface Fetching extends Event {
  request: Request
  respondWith(answer: Promise<Response>): void
}

interface Asking extends Event {
  source: { url: string; navigate(url: string): Promise<unknown> }
}

/** In ms: from then on a line counts as dead. */
const PATIENCE = 3000

const { name, page, files } = RELEASE

async function keep(): Promise<void> {
  await (await caches.open(name)).addAll(files)
}

async function forgetFormer(): Promise<void> {
  for (const other of await caches.keys()) if (other !== name) await caches.delete(other)
}

/** The files of the newest one didn't come. */
let isKeptWanted = false

const keptPage = (): Response => new Response(page, { headers: { 'content-type': 'text/html;charset=utf-8' } })

/** The newest one that there is. Who is sent elsewhere goes there. */
async function startPage(request: Request): Promise<Response> {
  if (isKeptWanted) {
    isKeptWanted = false
    return keptPage()
  }
  const tooLate = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE))
  const answer = await Promise.race([fetch(request).catch(() => undefined), tooLate])
  if (answer?.ok || answer?.type === 'opaqueredirect') return answer
  return keptPage()
}

/** A start page whose files are missing asks for the one that has all of them here. */
function startKept({ source }: Asking): Promise<unknown> {
  isKeptWanted = true
  return source.navigate(source.url)
}

const keptFile = async (request: Request): Promise<Response> => (await caches.match(request.url, { cacheName: name })) ?? fetch(request)

/** The app's own pages have no endings; those of other kinds lie below `hybrid`. */
const isAppPage = (path: string): boolean => !/\/hybrid\/|\.[^/]*$/.test(path)

addEventListener('install', (event) => (event as Lasting).waitUntil(keep()))
addEventListener('activate', (event) => (event as Lasting).waitUntil(forgetFormer()))
addEventListener('message', (event) => (event as unknown as Lasting).waitUntil(startKept(event as unknown as Asking)))
addEventListener('fetch', (event) => {
  const { request, respondWith } = event as Fetching
  const { origin, pathname } = new URL(request.url)
  if (request.mode === 'navigate') {
    if (isAppPage(pathname)) respondWith.call(event, startPage(request))
  } else if (origin === location.origin && files.includes(pathname)) respondWith.call(event, keptFile(request))
})
