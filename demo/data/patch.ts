import { createHash } from 'node:crypto'

/** A stand-in for the app's resource patch: the phone's stand-in installer only compares its digest. */
export const patchBody = Buffer.from('study-app 1.1.0\n'.repeat(4000))

export const patchFile = {
  wgtUrl: '/static/update/1.1.0.wgt',
  wgtSha256: createHash('sha256').update(patchBody).digest('hex'),
}
