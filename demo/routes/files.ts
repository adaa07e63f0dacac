import { Reply, type Routes } from '../http'
import type { State } from '../state'
import { patchBody, patchFile } from '../data/patch'
import { encryptDes } from '../../src/runtime/ciphers'
import { keys } from '../../src/keys'

/** Files that don't lie in the folder of static files. */
export const fileRoutes = (state: State, sparePort: number): Routes => ({
  // The app compares the first entry with the address that it uses, letter for letter.
  'GET /static/tavrel.jpg': ({ origin }) => {
    const spare = new URL(origin)
    spare.port = String(sparePort)
    const servers = [{ url: origin }, { url: spare.origin }]
    return new Reply(200, encryptDes(JSON.stringify(servers), keys.des), { 'content-type': 'text/plain' })
  },

  'GET /static/upload/:name': ({ params }) => {
    const picture = state.uploads.get(params.name!)
    return picture ? new Reply(200, picture.body, { 'content-type': picture.type }) : new Reply(404, 'Not found')
  },

  [`GET ${patchFile.wgtUrl}`]: () => new Reply(200, patchBody, { 'content-type': 'application/octet-stream' }),
})
