/*
 * Serves the contests that teams of two enter: lists of contests and entries, forming teams,
 * rankings and prizes. A contest is asked for by `mockId`, and one of its entries, which is a
 * paper, by `mockDetailId`. Teams and places come from the shared contest module, while the
 * learner's own attempts come from their practice; the routes join these into records. Lists of
 * contests and prizes are open to visitors, but whatever concerns a team or a ranking needs a
 * member.
 */
import { PAPER_TYPE } from '../../../src/services/question/paper-types'
import { findMember, needMember } from '../../account/access'
import { teamContests, teamPrizes, teamRules, type TeamContest } from '../../data/team-contests'
import { dateTimeText, monthDayText } from '../../dates'
import { number, same, text } from '../../fields'
import { ok, rows, type Call, type Routes } from '../../topic'
import { contentOf } from '../attempts'
import { practiceOf } from '../own-practice'
import { findPaper, periodOf, questionsIn, scoreOf, type Paper } from '../papers'
import { findSubject } from '../question-bank'
import {
  contestOf,
  entriesOf,
  entryId,
  isOver,
  joinTeam,
  makeTeam,
  matesIn,
  neededEntry,
  neededTeam,
  placesAt,
  teamAt,
  teamsOf,
  triedAt,
  type Team,
} from '../team-contests'
import { paperInfo } from './papers'

const periodText = (contest: TeamContest): string =>
  periodOf(contest)
    .map((time) => monthDayText(new Date(time)))
    .join('-')

/**
 * Undefined for an unknown id. The routes answer that with an empty list or null, not with a
 * refusal.
 */
const askedContest = ({ data }: Call): TeamContest | undefined => teamContests.find(({ id }) => same(id, data.mockId))

const askedEntry = ({ data }: Call): Paper => neededEntry(number(data.mockDetailId))

/** "0": it waits for a partner. */
const statusOf = (team: Team | undefined): string => (team ? (team.partner ? '1' : '0') : '')

/**
 * Works for visitors too: without a member, `status` is empty and `answerId` and `groupId` are
 * undefined. The places are sorted best first, so the first one gives `maxScore`, or 0 while
 * nobody has a place. `score` is what the whole paper is worth, not what the learner reached.
 */
function entryRecord(call: Call, paper: Paper) {
  const member = findMember(call)
  const team = member && teamAt(call, member, paper)
  const places = placesAt(call, paper).rows
  return {
    id: entryId(paper),
    subjectId: paper.subjectId,
    subjectName: findSubject(paper.subjectId)!.subjectName,
    name: paper.name,
    joinNum: places.length,
    maxScore: places[0]?.answerScore ?? 0,
    score: scoreOf(questionsIn(paper)),
    status: statusOf(team),
    answerId: member && triedAt(practiceOf(member), paper)?.answerId,
    groupId: team?.ids[0],
  }
}

/**
 * Without a `subjectId` in the request all papers match.
 */
const isAsked = ({ data }: Call, { subjectId }: Paper): boolean => !text(data.subjectId) || same(subjectId, data.subjectId)

/** Contests that teams of two enter. */
export const routes: Routes = {
  'GET /api-pro/exam/mock/getMockList': () =>
    rows(
      teamContests.map((contest) => {
        const [startTime, endTime] = periodOf(contest).map((time) => dateTimeText(new Date(time)))
        return { id: contest.id, rangeTime: periodText(contest), startTime, endTime }
      }),
    ),

  'GET /api-pro/exam/mock/getMockInfoList': (call) => {
    const contest = askedContest(call)
    return rows(contest ? entriesOf(contest, call.data.specialtyId).map((paper) => entryRecord(call, paper)) : [])
  },

  'GET /api-pro/exam/mock/mockGroupUserPrevious': (call) => {
    // Called for its refusal of visitors; the member isn't used.
    needMember(call)
    const papers = teamContests
      .filter(isOver)
      .toReversed()
      .flatMap((contest) => entriesOf(contest, call.data.specialtyId))
    // The later key wins, so the best score that `entryRecord` worked out is taken away again.
    return rows(papers.filter((paper) => isAsked(call, paper)).map((paper) => ({ ...entryRecord(call, paper), maxScore: undefined })))
  },

  // Without an id it is the learner's own team, if they have one.
  'GET /api-pro/exam/mock/mockGroupInfo': (call) => {
    const member = needMember(call)
    const groupId = text(call.data.groupId)
    // A `groupId` may name a team that the learner doesn't belong to, as when they open an
    // invitation. Without one the entry must be named, and `team` may stay undefined.
    const team = groupId ? neededTeam(call, groupId) : teamAt(call, member, askedEntry(call))
    // A team knows its paper, so an invitation needs no `mockDetailId`.
    const paper = team ? findPaper(team.paperId)! : askedEntry(call)
    return ok({
      name: paper.name,
      rangeTime: periodText(contestOf(paper)),
      status: statusOf(team),
      groupUsersList: team ? matesIn(call, team).map(({ userId, nickname, avatar }) => ({ uid: userId, nickname, avatar })) : [],
    })
  },

  'GET /api-pro/exam/mock/mockApplyGroup': (call) => ok({ id: makeTeam(call, needMember(call), askedEntry(call)).ids[0] }),

  'GET /api-pro/exam/mock/mockAgreeGroup': (call) => {
    const member = needMember(call)
    // The team is looked up first, so an id that can't be found is refused before `joinTeam`
    // changes anything.
    joinTeam(call, member, neededTeam(call, text(call.data.groupId)))
    return ok()
  },

  'GET /api-pro/exam/mock/mockGroupUserList': (call) => {
    const contest = askedContest(call)
    return rows(
      teamsOf(call, needMember(call)).flatMap((team) => {
        // Going through the learner's teams and not through the entries leaves out entries that
        // they have no team for.
        const paper = findPaper(team.paperId)!
        return contestOf(paper) === contest && isAsked(call, paper) ? [{ name: paper.name, status: statusOf(team) }] : []
      }),
    )
  },

  'GET /api-pro/exam/mock/paperInfo': (call) => {
    const member = needMember(call)
    const paper = askedEntry(call)
    return ok({
      ...paperInfo(call, paper),
      peopleNum: placesAt(call, paper).rows.length,
      answerId: triedAt(practiceOf(member), paper)?.answerId,
    })
  },

  'GET /api-pro/exam/mock/mockGroupUserTop': (call) => {
    needMember(call)
    // Passes on names, times and scores; other fields of a place stay here.
    return rows(placesAt(call, askedEntry(call)).rows.map(({ nickName, answerTime, answerScore: userScore }) => ({ nickName, answerTime, userScore })))
  },

  // Nothing for who hasn't taken part.
  'GET /api-pro/exam/mock/mockMyGroupUserTop': (call) => {
    // The user id makes `placesAt` pick out the learner's own place as well.
    const { own } = placesAt(call, askedEntry(call), needMember(call).userId)
    return ok(own && { matchRank: own.ranking, answerTime: own.answerTime, userScore: own.answerScore })
  },

  'GET /api-pro/exam/mock/mockMyPrize': (call) => {
    const member = findMember(call)
    const contest = askedContest(call)
    // Visitors, unknown contests and those not yet over get an empty list: places can still change
    // until the end.
    if (!member || !contest || !isOver(contest)) return rows([])
    const practice = practiceOf(member)
    // Attempts at contest papers are the starting point, so a learner who never began one gets no
    // prize.
    const papers = practice.attempts.filter(({ paperType }) => paperType === PAPER_TYPE.contest).map((attempt) => contentOf(practice, attempt).paper!)
    return rows(
      papers.flatMap((paper) => {
        const { own } = placesAt(call, paper, member.userId)
        // Drops attempts at other contests, and those without a place, such as ones begun too
        // late.
        if (contestOf(paper) !== contest || !own) return []
        // Rankings begin at 1 and the list at 0. Ranks 1, 2 and 3 take the indexes 0, 1 and 2;
        // rank 4 and all behind it share index 3, so the list needs four prizes.
        const { image: prizeImg, name: prizeName } = teamPrizes(paper.subjectId)[Math.min(own.ranking, 4) - 1]!
        return [{ prizeImg, prizeName }]
      }),
    )
  },

  'GET /api-pro/exam/mock/getMockPrizeList': (call) => rows(teamPrizes(number(call.data.subjectId))),

  'GET /api-pro/exam/mock/getMockInfo': (call) => ok(askedContest(call) ? { remark: teamRules } : null),
}
