import { call, UNANSWERED, type Answer } from './call'
import { getQueryVariable } from './query'
import { schoolId } from './school-app'
import { settings } from './settings'

/** For the member's account at the school, as everywhere. */
export const sendCode = (phone: string): Promise<Answer> =>
  call('/api-pro/common/sendCode', { form: { phone, orgDeptId: schoolId } })

/**
 * Signs in, or up, for whoever has sent the link. The page has no use for the login itself: all that it wants to know is
 * whether it worked. Returns why it didn't; `lost`: nobody knows, since no answer came.
 */
export async function logInOnWeb(fields: Record<string, string>, lost: string): Promise<string> {
  const query = new URLSearchParams({
    ...fields,
    client_id: settings.clientId,
    client_secret: settings.clientSecret,
    identity: '1',
    scope: 'server',
    userType: 'h5',
    orgDeptId: schoolId,
    orgId: schoolId,
    lockOrgId: schoolId,
    ownerUserId: getQueryVariable('inviteeId') || getQueryVariable('userId'),
  })
  const { code, msg, access_token } = await call(`/auth/oauth/token?${query}`, { headers: { orgId: schoolId } })
  if (access_token) return ''
  return (code !== UNANSWERED && msg) || lost
}

export const bySms = (phone: string, code: string) => ({ phone, code, grant_type: 'sms', loginType: '1' })
