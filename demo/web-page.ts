import { Reply } from './topic'
import styles from './web-page.css?inline'

/** A web page of the school's own, outside the app. */
export const webPage = (title: string, body: string, status = 200): Reply =>
  new Reply(
    status,
    `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>${styles}</style>
<h1>${title}</h1>
${body}
</html>`,
    { 'content-type': 'text/html;charset=UTF-8' },
  )
