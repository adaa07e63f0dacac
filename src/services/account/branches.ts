import { computed, ref } from 'vue'
import { accountIn } from '@/utils/account-rules'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'

/** One school that knows an account. */
export interface AccountSchool {
  deptId: Id
  companyName?: string
  schoolName?: string
}

/** Nobody waits longer, in ms, for the schools that know their account before they are signed in. */
const PATIENCE = 3000

/**
 * Branches of a school may each know an account: whoever signs in with it says which of them they mean, before an SMS code is spent.
 * `find` asks for the schools, and returns nothing or rejects while that can't be told. `<BranchSelect>` draws the choice: the
 * `value`, 0 while there is none.
 */
export function useBranches(find: (account: string) => Promise<AccountSchool[] | undefined>, value = ref<Id>(0)) {
  /** The service has said which schools know the account. */
  const isRequest = ref(false)
  const range = ref<{ text?: string; value: Id }[]>([])
  const isShowSelect = computed(() => range.value.length > 1)

  let asked = ''
  let lookup: Promise<void> = Promise.resolve()

  function forget(): void {
    asked = ''
    isRequest.value = false
    range.value = []
  }

  async function ask(account: string): Promise<void> {
    const answer = find(account)
    const schools = await answer.catch(() => undefined)
    if (asked !== account) return
    if (!schools) {
      asked = ''
      return void (await answer)
    }
    isRequest.value = true
    range.value = schools.map(({ companyName, schoolName, deptId }) => ({ text: companyName || schoolName, value: deptId }))
    if (!schools.some(({ deptId }) => sameId(deptId, value.value))) value.value = 0
  }

  /** Asks once for each account, and again where it couldn't be told: who is refused for lack of a choice then gets one. */
  function lookUp(typed: string): Promise<void> {
    const account = accountIn(typed).replace(/\s/g, '')
    if (account === asked) return lookup
    asked = account
    range.value = []
    lookup = account ? ask(account) : Promise.resolve()
    return lookup
  }

  /** Why nobody can sign in with this account yet, or an empty text. The browser may have filled it in, and nobody asked for its schools. */
  async function branchFault(account: string): Promise<string> {
    await Promise.race([lookUp(account).catch(() => undefined), pause(PATIENCE)])
    return isShowSelect.value && !value.value ? '请选择分校' : ''
  }

  /** The only school that knows the account, or the one chosen of several. */
  const branch = (): Id | undefined => (isShowSelect.value ? value.value : range.value[0]?.value)

  return { isRequest, range, isShowSelect, value, forget, lookUp, branchFault, branch }
}
