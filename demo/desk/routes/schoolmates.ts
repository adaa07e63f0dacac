/*
 * Lists the teams of contests still open with their invitation links, and lets a made-up mate fill
 * a free place. Teams that are complete stay in the list, but without a button.
 */
import { members } from '../../account/members'
import { escapeHtml, same } from '../../fields'
import { findPaper } from '../../question/papers'
import { contestOf, entryId, isOver, newMate, teamsLedBy } from '../../question/team-contests'
import { Refusal, type Call, type Routes } from '../../topic'
import { deskEntry, toDesk } from '../parts'

/** Of contests that aren't over, with their captains. */
const teams = (call: Call) =>
  [...members(call).values()].flatMap((captain) =>
    teamsLedBy(captain)
      .map((team) => ({ captain, team, paper: findPaper(team.paperId)! }))
      .filter(({ paper }) => !isOver(contestOf(paper))),
  )

/** Whom learners study with: their invitations, and somebody to accept them. */
export const invitations = (call: Call): string[] =>
  teams(call).map(({ captain, team, paper }) => {
    // The team's first id stands for the group in both the link and the form, and the route
    // searches by it.
    const [groupId] = team.ids as [string]
    // The query is escaped below because its ampersands end up inside an HTML attribute.
    const query = new URLSearchParams({ groupId, mockDetailId: String(entryId(paper)), orgDeptId: String(captain.orgDeptId) })
    const words = `${captain.nickname}（${captain.account || captain.phone}），${paper.name}，${team.partner ? '组队成功' : '等待队友'}`
    const invitation = `<a href="/mobile/packages/exam/match/shareGroup/shareGroup?${escapeHtml(String(query))}">邀请链接</a>`
    return deskEntry('/demo/schoolmates/join', { groupId }, `${escapeHtml(words)}，${invitation}`, 'answer', team.partner ? {} : { join: '同学加入' })
  })

export const routes: Routes = {
  'POST /demo/schoolmates/join': (call) => {
    // Complete teams are listed too, so the partner is checked here again; a second click gets 404
    // instead of replacing the mate.
    const asked = teams(call).find(({ team }) => same(team.ids[0], call.data.groupId) && !team.partner)
    if (!asked) throw new Refusal(404, '没有等待队友的队伍', 404)
    asked.team.partner = newMate()
    return toDesk()
  },
}
