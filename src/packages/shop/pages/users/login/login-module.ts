/*
 * Runs the login page, with a password or an SMS code, for an account that may belong to several
 * branches. Both ways are built by `attempt`, which checks the agreement, the branch and the
 * fields, makes the call and goes back once signed in. The account and the branch lookup are
 * shared, so clearing or changing them goes through `forget` and `lookUp`. `requestCode` and the
 * countdown also serve the recovery part.
 */
import { computed, ref } from 'vue'
import type { LoginAnswer } from '@/calls'
import { keptChoice, useAction, type Action } from '@/page'
import { registerModuleCustom, toast, usePage } from '@/runtime'
import { findAccountSchools, getCode } from '@/services/account/account'
import { useBranches } from '@/services/account/branches'
import { loginByCode, loginByPassword, refuseSession, useSignIn } from '@/services/account/login'
import { useSendCode } from '@/services/account/send-code'
import { getNotifyData } from '@/services/school/notice-check'
import { useSchool } from '@/store/school'
import { accountIn, codeFault, phoneFault } from '@/utils/account-rules'
import type { Id } from '@/utils/ids'
import { useRecovery } from './recovery'
import { Tab, type TabNumber } from './tabs'

function useLogin() {
  const page = usePage<{ type: string; authKey: string; isBind: string }>()
  const school = useSchool()
  const key = page.query.authKey ?? ''

  // The address gives the tab as text, so the values of `Tab` are compared as text. Without a
  // match the password tab is the default.
  const current = keptChoice<TabNumber>('tab', Object.values(Tab).find((tab) => String(tab) === page.query.type) ?? Tab.password)
  const account = keptChoice('account', '')
  const password = ref('')
  const captcha = ref('')
  const isAgreement = keptChoice('isAgreement', false)
  const { forget, lookUp, branchFault, branch, ...branches } = useBranches(findAccountSchools, keptChoice<Id>('branch', 0))
  // The account may have been kept from before, so its branches are looked up at once.
  void lookUp(account.value)
  const countdown = useSendCode({ idle: '发送验证码', again: '发送验证码' })

  const isReady = computed(() => isAgreement.value && branches.isRequest.value)

  function showTab(tab: TabNumber): void {
    forget()
    current.value = tab
  }

  /** The app has gone to another school. */
  function renewBranches(): void {
    forget()
    void lookUp(account.value)
  }

  // Unlike `showTab`, this empties the fields as well, so nothing typed for one way of login is
  // carried into the other.
  function changeLogin(tab: TabNumber): void {
    account.value = password.value = captcha.value = ''
    showTab(tab)
  }

  let isClosed = false
  page.onUnload(() => (isClosed = true))

  // The account stays for another try, while the password and the code must be entered anew. Its
  // branches are looked up again.
  function refuse(answer: LoginAnswer): void {
    password.value = captcha.value = ''
    void toast(answer.msg || '登录失败')
    refuseSession(answer)
    void lookUp(account.value)
  }

  const signIn = useSignIn([account, password, captcha, branches.value])

  // Builds a login from its own field check and call. A thrown text ends the attempt before
  // anything is sent.
  const attempt = (findFault: () => string, call: () => Promise<LoginAnswer>): Action =>
    useAction(async () => {
      if (!isAgreement.value) throw '请先同意用户隐私协议'
      // `findFault` is asked only if the branch has no fault, so one fault is told at a time.
      const fault = (await branchFault(account.value)) || findFault()
      if (fault) throw fault
      const isSignedIn = await signIn(async () => {
        // Once the page is closed, a failed call is swallowed and leaves `answer` undefined;
        // before that, it is passed on.
        const answer = await call().catch((reason: unknown) => {
          if (!isClosed) throw reason
        })
        // Who has left the page has given up this login, and may be signed in as somebody else by now.
        if (!answer || isClosed) return undefined
        // Only an answer with a token is handed to `signIn`. Another one is refused, and the
        // function returns `undefined`.
        if (answer.access_token) return answer
        refuse(answer)
      })
      if (!isSignedIn) return
      void getNotifyData()
      await page.back()
    })

  // A blank field yields its text and a filled one `false`, so the first blank field decides; the
  // final '' means no fault.
  const logInByPassword = attempt(
    () => (!account.value.trim() && '请填写账号') || (!password.value.trim() && '请填写密码') || '',
    () => loginByPassword({ userName: accountIn(account.value), password: password.value.trim(), key, branch: branch() }),
  )

  const logInByCode = attempt(
    () => phoneFault(account.value) || codeFault(captcha.value),
    () => countdown.spend(loginByCode({ phone: account.value, code: captcha.value, key, branch: branch() })),
  )

  const askForCode = useAction((phone: string) => getCode({ phone, orgDeptId: school.orgDeptId }))

  /** Returns whether a code is on its way. It counts down from the tap on, so that a second tap sends no second SMS. */
  async function requestCode(phone: string): Promise<boolean> {
    // During a countdown no request goes out, and the caller learns that this tap sent no code.
    if (countdown.disabled.value) return false
    countdown.sendCode()
    const isSent = await askForCode(phone)
    if (isSent) void toast('验证码发送成功')
    else countdown.stop()
    // A failed request has stopped the countdown by now, so another code can be asked for at once.
    return isSent
  }

  async function sendLoginCode(): Promise<void> {
    // The number is checked before the countdown starts, so a mistyped one costs no waiting time.
    const fault = phoneFault(account.value)
    if (fault) return void toast(fault)
    await requestCode(account.value.trim())
  }

  return {
    ...branches,
    current,
    account,
    password,
    captcha,
    isAgreement,
    isReady,
    isBind: page.query.isBind === '1',
    codeText: countdown.text,
    isCounting: countdown.disabled,
    showTab,
    changeLogin,
    renewBranches,
    // Reads the account at the time of the call, so the lookup uses what is in the field by then.
    lookUpAccount: () => lookUp(account.value),
    logInByPassword,
    logInByCode,
    sendLoginCode,
    ...useRecovery({ current, requestCode, spend: countdown.spend }),
  }
}

export const useLoginModule = registerModuleCustom(useLogin)
