/*
 * Leads a learner through a new password in two steps, which share one form and the login card's
 * tab. findMember looks up the schools of the phone, stops when there is more than one, and
 * otherwise has a code sent, which moves the card from recovery to newPassword. resetPassword then
 * spends that code together with the new password and brings the card back to the password tab.
 */
import { reactive, type Ref } from 'vue'
import { keptChoice, useAction } from '@/page'
import { toast } from '@/runtime'
import { findAccountSchools, findPsw } from '@/services/account/account'
import { PASSWORD_MAY_BE_SET, type SendCode } from '@/services/account/send-code'
import { useSchool } from '@/store/school'
import { passwordFault } from '@/utils/account-rules'
import { Tab, type TabNumber } from './tabs'

interface Login {
  current: Ref<TabNumber>
  requestCode(phone: string): Promise<boolean>
  spend: SendCode['spend']
}

/** A new password for who owns the phone: its number first, then the code that it received. */
export function useRecovery({ current, requestCode, spend }: Login) {
  const setPassword = reactive({ userName: keptChoice('recovery', ''), code: '', newPwd: '' })

  /** The phone, unless it can't be one: then the learner is told. */
  function readPhone(): string | undefined {
    const phone = setPassword.userName.trim()
    if (phone.length === 11) return phone
    void toast(phone ? '输入的手机号格式不正确' : '请输入手机号')
  }

  async function sendRecoveryCode(): Promise<void> {
    const phone = readPhone()
    // The tab is read again after the wait: who has gone to another one meanwhile stays there, and
    // a code asked for from newPassword moves nothing.
    if (phone && (await requestCode(phone)) && current.value === Tab.recovery) current.value = Tab.newPassword
  }

  const findMember = useAction(async () => {
    const phone = readPhone()
    if (!phone) return
    const schools = await findAccountSchools(phone)
    if (current.value !== Tab.recovery) return
    if (schools.length > 1) throw '请联系管理员修改密码'
    await sendRecoveryCode()
  })

  const resetPassword = useAction(async () => {
    const phone = setPassword.userName.trim()
    const pwd = setPassword.newPwd.trim()
    const code = setPassword.code.trim()
    // The first fault from the left is thrown, so passwordFault gets only a password that isn't
    // empty.
    const fault = (!phone && '请输入手机号') || (!pwd && '请输入新的密码') || passwordFault(pwd) || (!code && '请输入验证码')
    if (fault) throw fault
    await spend(findPsw({ phone, code, pwd, orgId: useSchool().orgDeptId }), PASSWORD_MAY_BE_SET)
    void toast('重置密码成功')
    current.value = Tab.password
  })

  return { setPassword, sendRecoveryCode, findMember, resetPassword }
}
