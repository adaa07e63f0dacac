import { computed, watch } from 'vue'
import { useAnswer } from '@/page/answers'
import { useToday } from '@/page/today'
import { usePage } from '@/runtime'
import { AGREEMENTS_CHANGED, getUnSignAgreementInfo, isOver } from '@/services/account/agreements'
import { getMember } from '@/services/account/session'
import { coverFirstLoad, hideLoadingCustom } from '@/store/loading'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { useScreen } from '@/store/screen'
import { useSession } from '@/store/session'
import { formatDate } from '@/utils/format-date'
import { sameId } from '@/utils/ids'
import { newest } from '@/utils/time'

/** So long the page waits for the school's settings, in ms. */
const PATIENCE = 8000

export const useMeModule = registerModuleCustom('meModule', () => {
  const page = usePage()
  const session = useSession()
  const school = useSchool()
  const screen = useScreen()

  const unsigned = useAnswer(getUnSignAgreementInfo, () => (session.isLogin ? { userId: session.uid } : undefined), {
    renewedBy: [AGREEMENTS_CHANGED],
  })
  const today = useToday()
  /** Agreements and contracts that wait for the member's signature, and can still have it. */
  const notList = computed(() => {
    const { agreementList = [], contractList = [] } = unsigned.data ?? {}
    const day = formatDate(today.value, 'YYYY-MM-DD')
    return [...agreementList.filter((item) => !isOver(item, day)), ...contractList]
  })

  const askMember = newest(getMember)

  /** The member's record as it is now. Their exam is the one chosen on this phone, whatever the service has heard of it. */
  async function refreshMember(): Promise<void> {
    if (!session.isLogin) return
    const answer = await askMember({ quiet: true, noWait: false }).catch(() => undefined)
    if (!answer || !sameId(answer.data.userId, session.uid)) return
    const { majorId: _major, majorObject: _specialty, ...member } = answer.data
    session.userInfo = { ...session.userInfo, ...member, isBind: Boolean(member.phonenumber) }
  }

  coverFirstLoad(page.id)
  // They bring more entries: not under a finger. Without a network none will come.
  watch(() => school.isLoaded || !screen.isNetWork, (isSettled) => isSettled && hideLoadingCustom(page.id), { immediate: true })
  page.after(PATIENCE, () => hideLoadingCustom(page.id))
  page.onShow(refreshMember)

  return { notList }
})
