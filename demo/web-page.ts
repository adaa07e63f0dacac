import { Reply } from './topic'

/** A web page of the school's own, outside the app. */
export const webPage = (title: string, body: string, status = 200): Reply =>
  new Reply(
    status,
    `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
  body { max-width: 860px; margin: 0 auto; padding: 16px; font: 15px/1.6 system-ui, sans-serif; color: #2d3142 }
  table { width: 100%; border-collapse: collapse }
  th, td { padding: 6px; border-bottom: 1px solid #e5e7ee; text-align: left; vertical-align: top }
  button { font: inherit; min-height: 44px; padding: 0 16px; border: 0; border-radius: 8px; background: #eef0f5; color: inherit }
  .pay { max-width: 340px; margin: 0 auto; text-align: center }
  .pay b { font-size: 36px }
  .pay button { width: 100%; margin-top: 12px }
  .pay button:first-of-type { background: #1aad19; color: #fff }
</style>
<h1>${title}</h1>
${body}
</html>`,
    { 'content-type': 'text/html;charset=UTF-8' },
  )

/** Something that waits for the school's people, with their possible answers; `words` is HTML. */
export function deskEntry(action: string, about: Record<string, string | number>, words: string, name: string, buttons: Record<string, string>): string {
  const fields = Object.entries(about).map(([field, value]) => `<input type="hidden" name="${field}" value="${value}">`)
  const answers = Object.entries(buttons).map(([value, label]) => `<button name="${name}" value="${value}">${label}</button>`)
  return `<li><form method="post" action="${action}">${fields.join('')}
${words}<br>${answers.join(' ')}</form></li>`
}
