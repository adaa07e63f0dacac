import { computed, ref } from 'vue'
import { toast, usePage } from '@/runtime'
import { api, type AccountSchool, type LoginAnswer } from '@/services/api'
import { loginByCode, loginByPassword, refuseSession, startSession } from '@/services/login'
import { getNotifyData } from '@/services/notice-check'
import { hasWorked, NO_ANSWER } from '@/services/request'
import { refusalText } from '@/services/request-shop'
import { useSendCode } from '@/services/send-code'
import { allowLoginRedirect } from '@/services/to-login'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { codeFault, phoneFault } from '@/utils/account-rules'
import { sameId, type Id } from '@/utils/ids'
import { Debounce } from '@/utils/time'
import { useRecovery } from './recovery'
import { Tab, type TabNumber } from './tabs'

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
  const isShowSelect = ref(false)
  const range = ref<{ text?: string; value: Id }[]>([])
  const value = ref<Id>(0)
  const isBusy = ref(false)
  const countdown = useSendCode({ idle: '发送验证码', again: '发送验证码' })

  const isReady = computed(() => isAgreement.value && isRequest.value)
  const isChosen = computed(() => range.value.some((choice) => sameId(choice.value, value.value)))

  function showTab(tab: TabNumber): void {
    isRequest.value = isShowSelect.value = false
    current.value = tab
  }

  function changeLogin(tab: TabNumber): void {
    account.value = password.value = captcha.value = ''
    showTab(tab)
  }

  /** The login goes to the chosen branch. */
  function chooseSchool(): void {
    school.setChildOrgId(sameId(value.value, school.orgDeptId) ? null : value.value)
  }

  /** The schools that know an account; nothing while that can't be told. */
  async function findSchools(name: string): Promise<AccountSchool[] | undefined> {
    const answer = await api.getOrgInfoByMemberAccount({ account: name, orgId: school.orgDeptId })
    return hasWorked(answer) ? (answer.data ?? []) : undefined
  }

  function offer(schools: AccountSchool[]): void {
    isShowSelect.value = schools.length > 1
    if (isShowSelect.value) {
      range.value = schools.map(({ companyName, schoolName, deptId }) => ({ text: companyName || schoolName, value: deptId }))
      // Another account may have led to another school meanwhile.
      if (isChosen.value) chooseSchool()
    } else if (schools[0] && !sameId(schools[0].deptId, school.orgDeptId)) {
      school.setChildOrgId(schools[0].deptId)
    }
  }

  async function lookUpAccount(): Promise<void> {
    const asked = account.value
    if (!asked.trim()) return
    const schools = await findSchools(asked)
    if (!schools || asked !== account.value) return
    isRequest.value = true
    offer(schools)
  }

  /** An impatient finger starts it once. */
  const once = (job: () => Promise<void>): (() => Promise<void>) =>
    Debounce(async () => {
      isBusy.value = true
      await job().finally(() => (isBusy.value = false))
    })

  async function logIn(answer: LoginAnswer | null): Promise<void> {
    if (!answer) return void toast(NO_ANSWER)
    if (!answer.access_token) {
      password.value = captcha.value = ''
      void toast(answer.msg || '登录失败')
      return refuseSession(answer)
    }
    try {
      await startSession(answer)
    } catch (refusal) {
      return void toast(refusalText(refusal))
    }
    allowLoginRedirect()
    void getNotifyData()
    await page.back()
  }

  const attempt = (findFault: () => string, call: () => Promise<LoginAnswer>): (() => Promise<void>) =>
    once(async () => {
      const unchosen = isShowSelect.value && !isChosen.value
      const fault = (!isAgreement.value && '请先同意用户隐私协议') || (unchosen && '请选择分校') || findFault()
      if (fault) return void toast(fault)
      await logIn(await call().catch(() => null))
    })

  const logInByPassword = attempt(
    () => (!account.value.trim() && '请填写账号') || (!password.value.trim() && '请填写密码') || '',
    () => loginByPassword({ userName: account.value.trim(), password: password.value.trim(), key }),
  )

  const logInByCode = attempt(
    () => phoneFault(account.value) || codeFault(captcha.value),
    () => loginByCode({ phone: account.value, code: captcha.value, key }),
  )

  /** Answers whether a code is on its way. It counts down from the tap on, so that a second tap sends no second SMS. */
  async function requestCode(phone: string): Promise<boolean> {
    if (countdown.disabled.value) return false
    countdown.sendCode()
    const isSent = hasWorked(await api.getCode({ phone, orgDeptId: school.orgDeptId }))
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
    current, account, password, captcha, isAgreement, isShowSelect, range, value, isChosen, isBusy, isReady,
    isBind: page.query.isBind === '1',
    codeText: countdown.text,
    isCounting: countdown.disabled,
    showTab, changeLogin, chooseSchool, lookUpAccount, logInByPassword, logInByCode, sendLoginCode,
    ...useRecovery({ current, once, findSchools, requestCode }),
  }
}

export const useLoginModule = registerModuleCustom('loginModule', useLogin, { showLoadding: false })
