/** A stand-in for the app's resource patch: the phone's stand-in installer only reads its version. */
export const patchBody = Buffer.from('study-app 1.1.0\n'.repeat(4000))

export const wgtUrl = '/static/update/1.1.0.wgt'
