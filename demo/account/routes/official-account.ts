/*
 * Serves a web page on which a member's account is entered to follow a school, and takes its form.
 * The GET writes the school's id into a hidden orgId field, from which the POST finds the same
 * school through schoolIn. The POST then sets subscribe for the members found and runs
 * finishSeenTasks on them.
 */
import type { School } from '../../data/schools'
import { escapeHtml, text } from '../../fields'
import { schoolOf } from '../../school/catalogue'
import { finishSeenTasks } from '../../shop/points-tasks'
import type { Call, Routes } from '../../topic'
import { webPage } from '../../web-page'
import { standing } from './account'
import { membersKnownAs } from './auth'

const PATH = '/api-pro/common/wx/index'

/** The code names its school in its own way. */
const schoolIn = (call: Call): School => schoolOf({ ...call, data: { orgDeptId: call.data.orgId } })

/** The school's official account, outside the app. Nothing here knows who has scanned its code, so it asks. */
export const routes: Routes = {
  [`GET ${PATH}`]: (call) => {
    const { id, name } = schoolIn(call)
    return webPage(
      `${name}公众号`,
      `<p>开课提醒、学习督促和考试通知都在这里。</p>
<form method="post" action="${PATH}"><input type="hidden" name="orgId" value="${id}">
<p><input name="account" placeholder="学员的账号或手机号" aria-label="学员的账号或手机号" required> <button>关注公众号</button></p></form>`,
    )
  },

  [`POST ${PATH}`]: (call) => {
    const school = schoolIn(call)
    const followers = membersKnownAs(call, school, text(call.data.account))
    // One entry may match several members: all of them follow, though the page thanks only the
    // first.
    for (const member of followers) {
      standing(member).subscribe = true
      finishSeenTasks(member)
    }
    // Without a match nothing has changed, and the 404 page links back with orgId.
    return followers.length
      ? webPage(`${school.name}公众号`, `<p>${escapeHtml(followers[0]!.nickname)}，感谢关注！请回到应用继续学习。</p>`)
      : webPage(`${school.name}公众号`, `<p>没有这个学员。</p><p><a href="${PATH}?orgId=${school.id}">返回</a></p>`, 404)
  },
}
