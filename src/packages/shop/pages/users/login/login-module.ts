import { computed, ref, watch } from 'vue'
import { NO_ANSWER } from '@/calls/server'
import type { LoginAnswer } from '@/calls/tokens'
import { useAction, type Action } from '@/page/action'
import { toast, usePage } from '@/runtime'
import { getCode, getOrgInfoByMemberAccount, type AccountSchool } from '@/services/account/account'
import { loginByCode, loginByPassword, refuseSession, startSession } from '@/services/account/login'
import { useSendCode } from '@/services/account/send-code'
import { getNotifyData } from '@/services/school/notice-check'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { codeFault, phoneFault } from '@/utils/account-rules'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'
import { useRecovery } from './recovery'
import { Tab, type TabNumber } from './tabs'

/** A login doesn't wait longer for the schools that know its account. */
const LOOKUP_MS = 3000

function useLogin() {
  const page = usePage<{ type: string; authKey: string; isBind: string }>()
  const school = useSchool()
  const key = page.query.authKey ?? ''

  const current = ref<TabNumber>(Object.values(Tab).find((tab) => String(tab) === page.query.type) ?? Tab.password)
  const account = ref('')
  const password = ref('')
  const captcha = ref('')
  const isAgreement = ref(false)
  /** The service has said which schools know the account. */
  const isRequest = ref(false)
  const range = ref<{ text?: string; value: Id }[]>([])
  const isShowSelect = computed(() => range.value.length > 1)
  /** The branch for this login; 0 while none is chosen. */
  const value = ref<Id>(0)
  const countdown = useSendCode({ idle: '发送验证码', again: '发送验证码' })

  const isReady = computed(() => isAgreement.value && isRequest.value)
  const isChosen = computed(() => range.value.some((choice) => sameId(choice.value, value.value)))

  function showTab(tab: TabNumber): void {
    isRequest.value = false
    range.value = []
    current.value = tab
  }

  function changeLogin(tab: TabNumber): void {
    account.value = password.value = captcha.value = ''
    showTab(tab)
  }

  /** The schools that know an account; nothing while that can't be told. */
  async function findSchools(name: string): Promise<AccountSchool[] | undefined> {
    const { code, data } = await getOrgInfoByMemberAccount({ account: name.replace(/\s/g, ''), orgId: school.orgDeptId })
    return code === 200 ? (data ?? []) : undefined
  }

  let lookup: Promise<void> = Promise.resolve()
  let isClosed = false
  page.onUnload(() => (isClosed = true))

  /** A button pressed meanwhile waits for this. */
  function lookUpAccount(): void {
    const asked = account.value
    if (!asked.trim()) return
    lookup = findSchools(asked).then((schools) => {
      if (!schools || asked !== account.value) return
      isRequest.value = true
      range.value = schools.map(({ companyName, schoolName, deptId }) => ({ text: companyName || schoolName, value: deptId }))
    })
  }

  /** The only school that knows the account, or the one chosen of several. */
  const branch = (): Id | undefined => (isShowSelect.value ? value.value : range.value[0]?.value)

  /** A login that has worked, though its member couldn't be read yet: its code is spent, so it isn't repeated. */
  let begun: LoginAnswer | undefined
  watch([account, password, captcha], () => (begun = undefined))

  async function logIn(answer: LoginAnswer): Promise<void> {
    if (!answer.access_token) {
      password.value = captcha.value = ''
      void toast(answer.msg || '登录失败')
      return refuseSession(answer)
    }
    begun = answer
    await startSession(answer)
    begun = undefined
    void getNotifyData()
    await page.back()
  }

  const attempt = (findFault: () => string, call: () => Promise<LoginAnswer>): Action =>
    useAction(async () => {
      if (begun) return logIn(begun)
      if (!isAgreement.value) return void toast('请先同意用户隐私协议')
      await Promise.race([lookup, pause(LOOKUP_MS)])
      const fault = (isShowSelect.value && !isChosen.value && '请选择分校') || findFault()
      if (fault) return void toast(fault)
      const answer = await call().catch(() => null)
      // Who has left the page has given up this login, and may be signed in as somebody else by now.
      if (isClosed) return
      if (answer) await logIn(answer)
      else void toast(NO_ANSWER)
    })

  const logInByPassword = attempt(
    () => (!account.value.trim() && '请填写账号') || (!password.value.trim() && '请填写密码') || '',
    () => loginByPassword({ userName: account.value.trim(), password: password.value.trim(), key, branch: branch() }),
  )

  const logInByCode = attempt(
    () => phoneFault(account.value) || codeFault(captcha.value),
    () => loginByCode({ phone: account.value, code: captcha.value, key, branch: branch() }),
  )

  const askForCode = useAction((phone: string) => getCode({ phone, orgDeptId: school.orgDeptId }))

  /** Returns whether a code is on its way. It counts down from the tap on, so that a second tap sends no second SMS. */
  async function requestCode(phone: string): Promise<boolean> {
    if (countdown.disabled.value) return false
    countdown.sendCode()
    const isSent = await askForCode(phone)
    if (isSent) void toast('验证码发送成功')
    else countdown.stop()
    return isSent
  }

  async function sendLoginCode(): Promise<void> {
    const fault = phoneFault(account.value)
    if (fault) return void toast(fault)
    await requestCode(account.value.trim())
  }

  return {
    current, account, password, captcha, isAgreement, isShowSelect, range, value, isChosen, isReady,
    isBind: page.query.isBind === '1',
    codeText: countdown.text,
    isCounting: countdown.disabled,
    showTab, changeLogin, lookUpAccount, logInByPassword, logInByCode, sendLoginCode,
    ...useRecovery({ current, findSchools, requestCode }),
  }
}

export const useLoginModule = registerModuleCustom('loginModule', useLogin)
