import { keys } from '../../../src/keys'
import { encryptDes } from '../../../src/runtime/ciphers'
import { patchBody, wgtUrl } from '../../data/patch'
import { PLATFORM } from '../../data/schools'
import { same } from '../../fields'
import { qrCode } from '../../qr-code'
import { schoolOf } from '../../school/catalogue'
import { ok, Reply, type Routes } from '../../topic'

const toApp = (): Reply => new Reply(302, '', { location: '/mobile/' })

/** A patch fits the one version that it was made for; other phones are up to date. */
const patches = [{ from: 109, versionCode: '110', note: '1. 首页加载更快\n2. 修复已知问题' }]

/** What the app needs to know about itself: its servers and its versions. */
export const routes: Routes = {
  'GET /': toApp,
  'GET /mobile': toApp,

  // The app compares the first entry with the address that it uses, letter for letter.
  'GET /static/tavrel.jpg': ({ origin }) => {
    const servers = [origin, `${origin}/apis`].map((url) => ({ url }))
    return new Reply(200, encryptDes(JSON.stringify(servers), keys.des), { 'content-type': 'text/plain' })
  },

  'GET /api-shop/front/version': () => ok({ appVersion: '1.0.0', androidAddress: '/demo/download', iosAddress: '/demo/download', openUpgrade: 'false' }),

  'GET /api-pro/school/org/app/appVersion/checkUpdate': ({ data }) => {
    const patch = patches.find(({ from }) => same(from, data.versionCode))
    return ok(patch ? { update: true, pkgUrl: '', wgtUrl, versionCode: patch.versionCode, note: patch.note } : { update: false })
  },

  'GET /api-pro/school/org/app/info': (call) => {
    const { id, name, logo, withoutApp, hasMiniProgram } = schoolOf(call)
    // With the platform's own school in its address the app would sign its member out.
    const app = `${call.origin}/mobile/${id === PLATFORM ? '' : `?orgDeptId=${id}`}`
    return ok({
      appName: name,
      appIcon: `/static/images/logo-${logo}.svg`,
      apkDownloadUrl: withoutApp ? '' : app,
      appleStoreUrl: withoutApp ? '' : app,
      schoolMinappUrl: hasMiniProgram ? qrCode(app) : '',
    })
  },

  'POST /cityjson': ({ caller }) => new Reply(200, `var returnCitySN = {"cip": "${caller}"}`, { 'content-type': 'text/javascript' }),

  [`GET ${wgtUrl}`]: () => new Reply(200, patchBody, { 'content-type': 'application/octet-stream' }),
}
