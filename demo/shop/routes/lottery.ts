/*
 * Shows the one lottery, lets a member draw, and takes in what is stated to receive a prize. The
 * routes check who plays and which lottery is meant, then leave drawing and claiming to the
 * lottery module.
 */
import { needMember } from '../../account/access'
import { prizes, rules } from '../../data/lottery'
import { number, text } from '../../fields'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { claim, draw, hasLottery, lotteryRecord } from '../lottery'

/**
 * Compared with `type` in the first route and with `id` when drawing, so the app has to send this
 * number in both.
 */
const ID = 1

function neededPlayer(call: Call) {
  const member = needMember(call)
  // The routes that show, draw or claim refuse such a member, where getIsLottery merely answers 0.
  if (!hasLottery(member)) throw new Refusal(500, '暂无活动')
  return member
}

/** A lottery of eight prizes. */
export const routes: Routes = {
  'GET /api-shop/front/activity/getIsLottery': (call) => ok(hasLottery(needMember(call)) && number(call.data.type) === ID ? 1 : 0),

  'GET /api-shop/front/activity/getLotteryTypeData': (call) => {
    const prize = prizes.map(({ id, name, picture }) => ({ id, name, image: `/static/images/lottery/${picture}.svg` }))
    const shown = { isContent: 1, isPersonalRecord: 1, isAllRecord: 1 }
    const storeLottery = { id: ID, image: '/static/images/lottery/head.svg', prize, content: rules, ...shown }
    return ok({ storeLottery, ...lotteryRecord(call, neededPlayer(call)) })
  },

  'POST /api-shop/front/activity/startLottery': (call) => {
    const member = neededPlayer(call)
    if (number(call.data.id) !== ID) throw new Refusal(500, '活动已结束')
    return ok(draw(call, member))
  },

  'POST /api-shop/front/activity/receiveLottery': (call) => {
    claim(neededPlayer(call), number(call.data.id), text(call.data.receiveInfo))
    return ok()
  },
}
