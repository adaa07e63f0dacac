import { randomUUID } from 'node:crypto'
import { PAPER_TYPE } from '../../src/services/question/paper-types'
import { members, rememberOfMember, type Member } from '../account/members'
import { nameAt } from '../data/nicknames'
import { teamContests, type TeamContest } from '../data/team-contests'
import { schoolmates } from '../learning/schoolmates'
import { findMajor } from '../school/catalogue'
import { Refusal, type Call } from '../topic'
import { isLost, latestAttempt, type Wanted } from './attempts'
import { hasBenefit } from './memberships'
import { findPaper, isRunning, papersOfType, periodOf, type Paper } from './papers'
import type { Attempt, Practice } from './practice'
import { rankingOf } from './timed-exams'

/** Contests that teams of two enter. An entry is a subject's paper; places and prizes follow from the attempts begun in time. */

// An entry has an id of its own beside its paper's.
const ENTRIES = 80_000_000

export const entryId = (paper: Paper): number => ENTRIES + paper.id

export const contestOf = (paper: Paper): TeamContest => teamContests[papersOfType(paper.subjectId, PAPER_TYPE.contest).indexOf(paper)]!

export const entriesOf = (contest: TeamContest, majorId: unknown): Paper[] =>
  (findMajor(majorId)?.subjects ?? []).flatMap(({ subjectId }) => papersOfType(subjectId, PAPER_TYPE.contest)[teamContests.indexOf(contest)] ?? [])

export function neededEntry(id: number): Paper {
  const paper = findPaper(id - ENTRIES)
  if (paper?.paperType !== PAPER_TYPE.contest) throw new Refusal(404, '该科目没有模考大赛')
  return paper
}

export const isOver = (contest: TeamContest): boolean => periodOf(contest)[1] <= Date.now()

/** The one attempt that a learner has. */
export function triedAt(practice: Practice, { id, paperType }: Paper): Attempt | undefined {
  const attempt = latestAttempt(practice, id, paperType)
  return attempt?.opened && !isLost(practice, attempt) ? attempt : undefined
}

/** Who has begun after the contest's end has no place in it. */
export const placesAt = (call: Call, paper: Paper, userId = 0) => rankingOf(paper, schoolmates(call), userId, periodOf(contestOf(paper)))

type Mate = Pick<Member, 'userId' | 'nickname' | 'avatar'>

export interface Team {
  /** Its own, and then those of teams that were given up for it: their invitations lead here, too. */
  ids: string[]
  paperId: number
  captainId: number
  partner?: Mate
}

/** A schoolmate who is only a name. */
export const newMate = (): Mate => {
  const turn = Math.floor(Math.random() * 100)
  return { userId: 0, nickname: nameAt(turn), avatar: `/static/images/avatars/${(turn % 6) + 1}.svg` }
}

const newTeam = (captainId: number, paperId: number, partner?: Mate): Team => ({ ids: [randomUUID()], paperId, captainId, partner })

/** Those that they lead. */
export const teamsLedBy = rememberOfMember('contest teams', ({ teams = [] }, userId): Team[] =>
  teams.map(({ contest, subject, state }) => {
    const paper = papersOfType(subject, PAPER_TYPE.contest)[contest - 1]!
    return newTeam(userId, paper.id, state === 'waiting' ? undefined : newMate())
  }),
)

/** Of the caller's school. */
const teamsAt = (call: Call): Team[] => schoolmates(call).flatMap((member) => teamsLedBy(member))

export const teamsOf = (call: Call, { userId }: Member): Team[] =>
  teamsAt(call).filter(({ captainId, partner }) => captainId === userId || partner?.userId === userId)

export const teamAt = (call: Call, member: Member, { id }: Paper): Team | undefined => teamsOf(call, member).find(({ paperId }) => paperId === id)

export function neededTeam(call: Call, id: string): Team {
  const team = teamsAt(call).find(({ ids }) => ids.includes(id))
  if (!team) throw new Refusal(404, '队伍不存在')
  return team
}

/** The captain first. */
export const matesIn = (call: Call, { captainId, partner }: Team): Mate[] => [members(call).get(captainId)!, ...(partner ? [partner] : [])]

function checkTime(contest: TeamContest): void {
  if (!isRunning(contest)) throw new Refusal(500, isOver(contest) ? '活动已结束' : '活动暂未开始')
}

/** Asked again, it is still the same team. */
export function makeTeam(call: Call, member: Member, paper: Paper): Team {
  const own = teamAt(call, member, paper)
  if (own) return own
  checkTime(contestOf(paper))
  if (!hasBenefit(member, paper.subjectId, 'B108')) throw new Refusal(403, '组队需要含有组队模考的题库会员')
  const team = newTeam(member.userId, paper.id)
  teamsLedBy(member).push(team)
  return team
}

/** Who has a team already gives it up, as long as nobody else is in it. */
export function joinTeam(call: Call, member: Member, team: Team): void {
  const paper = findPaper(team.paperId)!
  const own = teamAt(call, member, paper)
  if (own === team) return
  checkTime(contestOf(paper))
  if (team.partner) throw new Refusal(500, '该队伍已组队成功')
  if (own?.partner) throw new Refusal(500, '您已有队友，不能加入其他队伍')
  if (own) {
    const led = teamsLedBy(member)
    led.splice(led.indexOf(own), 1)
    team.ids.push(...own.ids)
  }
  team.partner = member
}

/** Who deletes their account leaves the teams that they lead to their partners, who take part as before. */
export function leaveTeams(call: Call, member: Member): void {
  for (const team of teamsLedBy(member)) {
    const partner = members(call).get(team.partner?.userId ?? 0)
    if (partner) teamsLedBy(partner).push({ ...team, captainId: partner.userId, partner: member })
  }
}

/** The lost attempt that goes on; nothing when one is yet to begin. After the contest anybody can make up for it. */
export function joinTeamContest(call: Call, member: Member, practice: Practice, { paperId, paperType }: Wanted): Attempt | undefined {
  if (paperType !== PAPER_TYPE.contest) return undefined
  const paper = findPaper(paperId)!
  if (triedAt(practice, paper)) throw new Refusal(500, '您已参加过本场考试')
  const lost = latestAttempt(practice, paperId, paperType)
  if (lost?.opened) return lost
  const contest = contestOf(paper)
  if (isOver(contest)) return undefined
  checkTime(contest)
  if (!teamAt(call, member, paper)?.partner) throw new Refusal(500, '组队成功后才能参加')
  return undefined
}
