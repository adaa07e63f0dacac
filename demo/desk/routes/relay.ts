import { text } from '../../fields'
import { Refusal, Reply, type Routes } from '../../topic'

/** Pictures by way of the service, for pages that draw them. It hands on none but the school's own. */
export const routes: Routes = {
  'GET /api-pro/common/convertToStream': ({ origin, data }) => {
    const url = text(data.url)
    const { hostname, pathname } = URL.canParse(url, origin) ? new URL(url, origin) : new URL(origin)
    if (hostname !== new URL(origin).hostname || !pathname.startsWith('/static/')) throw new Refusal(404, '图片不存在', 404)
    return new Reply(302, '', { location: pathname })
  },
}
