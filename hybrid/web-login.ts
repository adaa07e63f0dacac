import { reactive } from 'vue'
import { useBranches, type AccountSchool } from '@/services/account/branches'
import { MAY_BE_SPENT } from '@/utils/account-rules'
import { rowsIn } from '@/utils/records'
import { call, callSchool, UNANSWERED, type Answer } from './call'
import { forgetTyped } from './kept-text'
import { getQueryVariable } from './query'
import { schoolId } from './school-app'
import { settings } from './settings'

/** The schools around the link's that know an account; nothing while that can't be told. */
async function findSchools(account: string): Promise<AccountSchool[] | undefined> {
  const query = new URLSearchParams({ account, orgId: schoolId })
  const { code, data } = await callSchool<AccountSchool[] | null>(`/api-pro/school/org/getOrgInfoByMemberAccount?${query}`)
  return code === 200 ? (rowsIn(data) ?? []) : undefined
}

/** `refused`, too, where no answer came: nobody knows then whether it has worked. */
export type Outcome = 'done' | 'refused'

/**
 * Signs in, or up, for whoever has sent the link. The page has no use for the login itself: all that it wants to know is
 * whether it worked. Else the learner is told, by `failed` where the service gives no reason. `range` and `value` are for `<BranchSelect>`.
 */
export function useWebLogin(failed: string) {
  const { range, value, lookUp, branchFault, branch } = useBranches(findSchools)

  /** For the member's account at the school, as everywhere. Who has several chooses one while the SMS is on its way. */
  function sendCode(phone: string): Promise<Answer> {
    void lookUp(phone)
    return callSchool('/api-pro/common/sendCode', { form: { phone, orgDeptId: schoolId } })
  }

  async function logIn(fields: Record<string, string>): Promise<Outcome> {
    const account = fields.phone ?? fields.userName!
    const fault = await branchFault(account)
    if (fault) {
      alert(fault)
      return 'refused'
    }
    const school = String(branch() ?? schoolId)
    const query = new URLSearchParams({
      ...fields,
      client_id: settings.clientId,
      client_secret: settings.clientSecret,
      identity: '1',
      scope: 'server',
      userType: 'h5',
      orgDeptId: school,
      orgId: school,
      lockOrgId: school,
      ownerUserId: getQueryVariable('inviteeId') || getQueryVariable('userId'),
    })
    const { code, msg, access_token } = await call(`/auth/oauth/token?${query}`, { headers: { orgId: school } })
    if (access_token) {
      forgetTyped()
      return 'done'
    }
    if (code === UNANSWERED) alert(fields.code ? MAY_BE_SPENT : failed)
    else {
      void lookUp(account)
      alert(msg || failed)
    }
    return 'refused'
  }

  return reactive({ range, value, sendCode, logIn })
}

export const bySms = (phone: string, code: string) => ({ phone, code, grant_type: 'sms', loginType: '1' })
