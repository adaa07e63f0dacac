import { asMember, change, endpoint, type Endpoint } from '@/calls'
import { modal, type Page } from '@/runtime'
import type { Id } from '@/utils/ids'
import { waitingFor } from './kept-answers'
import { PAPER_TYPE } from './paper-types'
import { paperApi, type PaperInfo } from './papers'

/** A contest that teams of two enter runs for a while. Later its papers can be made up for. */
export interface Mock {
  id: Id
  /** On its tab. */
  rangeTime: string
  startTime: string
  endTime: string
}

/** Of a team. */
export const FORMING = 0
export const COMPLETE = 1

/** The paper of a contest in one subject. */
export interface MockDetail {
  id: Id
  subjectId: Id
  subjectName: string
  name: string
  joinNum: number
  /** Missing once the contest is over. */
  maxScore?: number
  score: number
  /** Of the learner's team, if they have one. */
  status?: number | ''
  groupId?: Id
  /** The learner's one attempt. */
  answerId?: Id
}

export interface MockGroup {
  /** Added by the page that has asked for it. */
  groupId?: Id
  name: string
  rangeTime: string
  status: number | ''
  /** The captain first. */
  groupUsersList: { uid: Id; nickname: string; avatar: string }[]
}

export interface MockPaperInfo extends Omit<PaperInfo, 'paperType' | 'canUse' | 'history'> {
  answerId?: Id
}

export interface MockTeamRecord {
  name: string
  status: number
}

export interface MockRankEntry {
  nickName: string
  /** In seconds. */
  answerTime: number
  userScore: number
}

const mock = <Data>(name: string, options?: Endpoint<Data>) => endpoint<Data>('GET', `/api-pro/exam/mock/${name}`, options)

/** Open to everybody; any of these answers may be a stranger's. */
const forMembers = <Data>(name: string, options?: Endpoint<Data>) => asMember(mock(name, options), () => true, { beside: true })

export const mockApi = {
  getMockList: mock<Mock[]>('getMockList'),
  getMockInfoList: forMembers<MockDetail[]>('getMockInfoList', { reads: { status: 'number' } }),
  /** Those of former contests. */
  mockGroupUserPrevious: mock<MockDetail[]>('mockGroupUserPrevious'),
  /** Without its id the learner's own, if they have one. */
  mockGroupInfo: mock<MockGroup>('mockGroupInfo', { reads: { status: 'number', groupUsersList: 'list' }, needed: true }),
  /** Makes the learner a team, unless they have one, and answers its id. */
  mockApplyGroup: change<{ id: Id }>('GET', '/api-pro/exam/mock/mockApplyGroup', { needed: true }),
  mockAgreeGroup: change('GET', '/api-pro/exam/mock/mockAgreeGroup'),
  mockGroupUserList: mock<MockTeamRecord[]>('mockGroupUserList', { reads: { status: 'number' } }),
  paperInfo: mock<MockPaperInfo | null>('paperInfo', { reads: { titleItems: 'list' }, needed: true }),
  mockGroupUserTop: mock<MockRankEntry[]>('mockGroupUserTop'),
  /** Nothing for who hasn't taken part. */
  mockMyGroupUserTop: mock<(Omit<MockRankEntry, 'nickName'> & { matchRank: number }) | null>('mockMyGroupUserTop'),
  mockMyPrize: forMembers<{ prizeImg: string; prizeName: string }[]>('mockMyPrize'),
  getMockPrizeList: mock<{ ranking: Id; image: string; name: string }[]>('getMockPrizeList'),
  getMockInfo: mock<{ remark?: string } | null>('getMockInfo'),
}

/**
 * In place of a page that offers the attempt: nobody goes on with it. The report of one that is still being sat, maybe on
 * another phone, hands it in, so the learner is asked first.
 */
export async function showReport(page: Page<unknown>, logId: Id): Promise<boolean> {
  const { isClosed } = await paperApi.getAnswerCard({ answerId: logId })
  const isOver = isClosed === 1 || waitingFor({ answerId: logId }).isHandedIn
  if (!isOver && !(await modal({ content: '考试还没有交卷，查看报告就会交卷', confirmText: '交卷并查看' }))) return false
  return page.replace('/packages/exam/report/report', { logId, examType: 'exam', paperType: PAPER_TYPE.contest })
}
