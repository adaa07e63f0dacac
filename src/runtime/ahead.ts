declare global {
  interface Window {
    askedAhead?: Map<string, Promise<Response>>
  }
}

/** An answer that nobody has taken by then is no longer new, in ms. */
const LIFETIME = 10_000

/** Shared by the start page's own script, which asks, and the app, which takes. */
const answers = (window.askedAhead ??= new Map<string, Promise<Response>>())

/** Sends a GET before the one who needs it is there. */
export function askAhead(url: string, init: RequestInit): Promise<Response> {
  const answer = fetch(url, init)
  // Whoever takes it hears of a failure.
  answer.catch(() => undefined)
  answers.set(url, answer)
  setTimeout(() => answers.delete(url), LIFETIME)
  return answer
}

/** The answer to exactly this GET, if it was asked for ahead. Only the first who comes gets it. */
export function takeAhead(url: string): Promise<Response> | undefined {
  const answer = answers.get(url)
  answers.delete(url)
  return answer
}
