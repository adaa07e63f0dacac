import { asMember, change, endpoint, isRefused, toLogin, type Endpoint, type Reads } from '@/calls'
import { sendOnce, useAction, type Action, type Target } from '@/page'
import { cache, modal, schoolNow, storage, usePage } from '@/runtime'
import { useSession } from '@/store/session'
import { nextMidnight } from '@/utils/dates'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'
import { keepHandIn, waitingFor } from './kept-answers'
import { PAPER_TYPE } from './paper-types'
import { paperApi } from './papers'
import { sendWaiting } from './report'
import { beginPaper, isUnfinished } from './start'

/** A contest runs for a while, and has a chain of barriers for each subject: who clears one opens the next. */
export interface Arcade {
  id: Id
  /** On its tab. */
  rangeTime: string
  startTime: string
  endTime: string
}

interface ChainFigures {
  subjectName: string
  barrierNum: number
  peopleNum: number
  /** Revive cards that the learner has left today: the first try at a barrier is free, each other one costs a card. */
  useNum: number
}

/** A subject of a contest. */
export interface ArcadeDetails extends ChainFigures {
  id: Id
}

export const BARRIER = { locked: 0, cleared: 1, open: 2 }

export interface Barrier {
  id: Id
  paperId: Id
  /** One of `BARRIER`. */
  status: number
  /** The attempt that has cleared it. */
  answerId?: Id
  prizeName?: string
  arcadeDetailsId: Id
}

export interface BarrierChain extends ChainFigures {
  arcadeId: Id
  barrierList: Barrier[]
}

/** How one attempt at a barrier went, among all. */
export interface BarrierInfo {
  /** 1: it has cleared the barrier. */
  barrierRecordStatus: number
  barrierOrder: number
  peopleNum: number
  /** How many have cleared it. */
  battierPeople: number
  beatPeople: number
  useNum: number
}

export interface BarrierPlace {
  nickName: string
  /** In seconds. */
  sumTime: number
  barrierNum: number
}

export interface BarrierRecord {
  subjectName?: string
  barrierOrder: number
  /** In seconds. */
  minAnswerTime: number
  prizeName?: string
  barrierTime: string
}

const chainReads: Reads<BarrierChain> = { useNum: 'number', barrierList: [{ status: 'number' } satisfies Reads<Barrier>] }

const arcade = <Data>(name: string, own?: Endpoint<Data>) => endpoint<Data>('GET', `/api-pro/exam/arcade/${name}`, own)

/** Open to everybody; any of these answers may be a stranger's. */
const forMembers = <Data>(name: string, own?: Endpoint<Data>) => asMember(arcade<Data>(name, own), () => true, { beside: true })

export const arcadeApi = {
  getArcade: arcade<Arcade[]>('getArcade'),
  getArcadeInfoList: forMembers<ArcadeDetails[]>('getArcadeInfoList'),
  getBarrierList: forMembers<BarrierChain | null>('getBarrierList', { reads: chainReads }),
  /** Uses up a card for the next start. */
  useRevive: change('GET', '/api-pro/exam/arcade/useRevive'),
  getBarrierInfo: arcade<BarrierInfo>('getBarrierInfo', { reads: { barrierRecordStatus: 'number' }, needed: true }),
  arcadeDetailShare: change('GET', '/api-pro/exam/arcade/arcadeDetailShare'),
  getTopList: arcade<BarrierPlace[]>('getTopList'),
  getMyTopList: arcade<(Omit<BarrierPlace, 'nickName'> & { matchRank: number }) | null>('getMyTopList'),
  getMyBarrierRecord: arcade<BarrierRecord[]>('getMyBarrierRecord'),
  getArcadePrizeList: arcade<{ image: string; name: string }[]>('getArcadePrizeList'),
  getArcadeInfo: arcade<{ remark?: string } | null>('getArcadeInfo'),
}

export const sayTitled = (content: string): Promise<boolean | undefined> => modal({ title: '系统提示', content, showCancel: false })

/** How a barrier was cleared; nothing while it isn't. */
export const resultOf = ({ id: battierId, answerId: logId, status, arcadeDetailsId }: Barrier): Target | undefined =>
  status === BARRIER.cleared && logId
    ? { to: '/packages/exam/competition/result/result', query: { logId, examType: 'test', battierId, arcadeDetailsId } }
    : undefined

/** In ms: so long a start waits for the answers of the try before. */
const PATIENCE = 10_000

interface Wanted {
  battierId: Id
  paperId: Id
}

/** Begins a barrier of a subject card, in place of the page that it is called on. `refresh`: what that page tells of the cards left. */
export function useBarrierStart(arcadeDetailsId: Id, refresh: () => unknown): Action<[Wanted]> {
  const page = usePage()

  /** Who begins anew has given up what they have left, and may have won with it. */
  async function endLast({ battierId, paperId }: Wanted): Promise<void> {
    const last = await paperApi.getLastExamHis({ paperId, paperType: PAPER_TYPE.barrier }, { noLoading: true })
    if (!last || !isUnfinished(last)) return
    const source = { answerId: last.id }
    if (!waitingFor(source).isHandedIn) keepHandIn(source, { battierId, arcadeDetailsId }, 0)
    if (!(await Promise.race([sendWaiting(last.id), pause(PATIENCE)]))) throw '上次闯关的答案还没有交上，请稍后再试'
  }

  /** A card has been spent on it, and its try hasn't begun yet. */
  const revivedKey = (battierId: Id): string => `revived:${useSession().uid}:${battierId}`

  /** Another try costs a card, unless the barrier has been cleared. */
  async function revive(battierId: Id): Promise<boolean> {
    const chain = await arcadeApi.getBarrierList({ arcadeDetailsId }, { noLoading: true })
    if (!chain) return false
    void refresh()
    const barrier = chain.barrierList.find(({ id }) => sameId(id, battierId))
    const won = barrier && resultOf(barrier)
    if (won) {
      await page.replace(won.to, won.query)
      return false
    }
    if (cache.get(revivedKey(battierId))) return true
    if (!chain.useNum) {
      await sayTitled('今日已经没有复活卡了!')
      return false
    }
    const content = `还有${chain.useNum}个复活卡，是否消耗一个进行闯关？`
    if (!(await modal({ title: '系统提示', content, confirmText: '是', cancelText: '否' }))) return false
    const send = () => arcadeApi.useRevive({ arcadeDetailsId })
    const look = async () => -((await arcadeApi.getBarrierList({ arcadeDetailsId }, { noLoading: true }))?.useNum ?? Infinity)
    await sendOnce(['revive', battierId], { send, look, before: -chain.useNum })
    const now = schoolNow()
    cache.set(revivedKey(battierId), true, (nextMidnight(now) - now) / 1000)
    return true
  }

  return useAction(async (barrier) => {
    if (!useSession().isLogin) return void toLogin()
    const { battierId, paperId } = barrier
    const paper = await paperApi.getPaperInfo({ id: paperId }, { noLoading: true })
    if (paper.history.length) {
      await endLast(barrier)
      if (!(await revive(battierId))) return
    }
    const { year, suggestTime: examTime } = paper
    await beginPaper(
      page.replace,
      { ...paper, paperType: PAPER_TYPE.barrier },
      { examType: 1, logType: 'exam', year },
      { examTime, isOriginal: 0, battierId, arcadeDetailsId },
    ).catch((reason: unknown) => {
      if (isRefused(reason)) storage.remove(revivedKey(battierId))
      throw reason
    })
    storage.remove(revivedKey(battierId))
  })
}
