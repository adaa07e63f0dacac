/*
 * Lets the learner share the school's home page and reports each share for the current membership.
 * The button waits until the link is sent and reports only then, while the phone's menu reports as
 * soon as sharing is asked for. Both ways need a login for the report, but the menu still shares
 * without one.
 */
import { endpoint } from '@/calls/request'
import { toLogin } from '@/calls/to-login'
import { config } from '@/config'
import { useAction } from '@/page/action'
import { shareLink, toast, usePage } from '@/runtime'
import { SchoolShareLink } from '@/services/school/share-link'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'

/** Each one earns another assembled paper. */
const reportShare = endpoint('GET', '/api-pro/exam/paper/customize/share', { once: true })

const poster = `${config.imageUrl}/share-papers.svg`

function sharing() {
  const page = usePage()
  const session = useSession()
  const school = useSchool()

  async function loadData(): Promise<void> {
    const { code } = await reportShare({ vipId: session.examAuthInfo.vipId })
    // Any other code passes without a message.
    if (code === 200) void toast('分享成功', 'success')
  }

  const shareClick = useAction(async () => {
    if (!session.isLogin) return void toLogin()
    const link = { href: SchoolShareLink('/views/homes/home/home'), title: '智能组卷', imageUrl: poster }
    // A rejected share, such as a cancelled one, becomes false here, so it ends quietly and isn't
    // reported.
    const isSent = await shareLink('chat', link).then(() => true, () => false)
    if (isSent) await loadData()
  })

  // The phone's own menu never tells whether anything was sent.
  page.onShare((to) => {
    if (session.isLogin) void loadData()
    return school.shareOf(to)
  })

  return { poster, shareClick }
}

export const useShareModule = registerModuleCustom('shareModule', sharing)
