import { requestShop, shopRecord } from '@/calls'
import type { Id } from '@/utils/ids'

/** The kind of lottery that the app plays. */
const GRID = 1

export interface LotteryPrize {
  id: Id
  image: string
  name: string
}

/** What somebody has won. */
export interface LotteryWin {
  nickname?: string
  name: string
  addTime: string
}

export interface OwnWin extends LotteryWin, PrizeKind {
  id: Id
  /** Where it is, once its winner has said where it should go. */
  deliverInfo?: string
}

interface PrizeKind {
  type: number
  relevanceCourseId?: Id | null
}

interface Lottery {
  storeLottery: {
    id: Id
    image: string
    /** Eight, clockwise. */
    prize: LotteryPrize[]
    /** The rules, as HTML. */
    content: string
    isContent: number
    isPersonalRecord: number
    isAllRecord: number
  }
  /** Draws that are left. */
  lotteryNum: number
  allRecord: LotteryWin[]
  userRecord: OwnWin[]
}

const GOODS = 6

/** It waits until its winner has said where to. */
export const isParcel = ({ type, relevanceCourseId }: PrizeKind): boolean => type === GOODS && !relevanceCourseId

export const getIsLottery = async (): Promise<boolean> => Number(await requestShop.get('activity/getIsLottery', { type: GRID })) === 1

const lotteryData = shopRecord<Lottery>(
  'activity/getLotteryTypeData',
  {
    storeLottery: { prize: 'list', isContent: 'number', isPersonalRecord: 'number', isAllRecord: 'number' },
    lotteryNum: 'number',
    allRecord: 'list',
    userRecord: [{ type: 'number' }],
  },
  'storeLottery',
)
export const getLotteryTypeData: typeof lotteryData = (params, flags) => lotteryData({ ...params, type: GRID }, flags)

export interface DrawnPrize extends PrizeKind {
  /** Of the prize. */
  id: Id
  recordId: Id
}

export const startLottery = (id: Id): Promise<DrawnPrize> => requestShop.post('activity/startLottery', { id }, { needs: 'id', reads: { type: 'number' } })

/** `id`: of the win. */
export const receiveLottery = (win: { id: Id; receiveInfo: string }): Promise<unknown> => requestShop.post('activity/receiveLottery', win)
