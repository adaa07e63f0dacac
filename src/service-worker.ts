/**
 * Starts the app where there is no network: it keeps one release whole, as far as the learner can use it there. A new release
 * comes beside the former one, which goes once no tab uses it any more. The platform's own pictures it keeps as they are
 * seen. All other requests go their way.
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

/** Outlive a release. */
const PICTURES = 'pictures'

/** Not what members have uploaded. */
const isOwnPicture = (path: string): boolean => path.startsWith('/static/images/')

async function keep(): Promise<void> {
  await (await caches.open(name)).addAll(files)
}

async function forgetFormer(): Promise<void> {
  for (const other of await caches.keys()) if (other !== name && other !== PICTURES) await caches.delete(other)
}

/** From its first start on the app is served here. */
async function activate(): Promise<void> {
  await forgetFormer()
  await (globalThis as unknown as { clients: { claim(): Promise<void> } }).clients.claim()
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

/** As it was seen last. A newer one shows the next time. */
async function picture(request: Request): Promise<Response> {
  const cache = await caches.open(PICTURES)
  const renew = async (): Promise<Response> => {
    const answer = await fetch(request)
    if (answer.ok) await cache.put(request.url, answer.clone())
    return answer
  }
  const renewed = renew()
  const kept = await cache.match(request.url)
  if (!kept) return renewed
  renewed.catch(() => undefined)
  return kept
}

/** The app's own pages have no endings; those of other kinds lie below `hybrid`. */
const isAppPage = (path: string): boolean => !/\/hybrid\/|\.[^/]*$/.test(path)

addEventListener('install', (event) => (event as Lasting).waitUntil(keep()))
addEventListener('activate', (event) => (event as Lasting).waitUntil(activate()))
addEventListener('message', (event) => (event as unknown as Lasting).waitUntil(startKept(event as unknown as Asking)))
addEventListener('fetch', (event) => {
  const { request, respondWith } = event as Fetching
  const { origin, pathname } = new URL(request.url)
  if (request.mode === 'navigate') {
    if (isAppPage(pathname)) respondWith.call(event, startPage(request))
  } else if (origin === location.origin) {
    if (files.includes(pathname)) respondWith.call(event, keptFile(request))
    else if (isOwnPicture(pathname)) respondWith.call(event, picture(request))
  }
})
