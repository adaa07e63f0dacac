/*
 * Shows a member's points, experience and sign-ins, and takes reports of finished tasks. Every
 * route asks for a member first. The lists turn bookings, whose amounts carry a sign, into rows
 * with a type and a positive number. Only `integralSave` and `setSignIntegral` are there to change
 * something; the others read.
 */
import { groupBy } from '../../../src/utils/group-by'
import { needMember } from '../../account/access'
import { daily, levels, novice, signDays } from '../../data/rewards'
import { number } from '../../fields'
import { ok, page, type Routes } from '../../topic'
import { frozenPoints, pointsLeft } from '../orders'
import { finishTask, taskRecords } from '../points-tasks'
import { experience, hasSigned, points, signPlace, signsOf, signToday } from '../rewards'
import { REFUNDED, sumOf, type Booking } from '../wallet'

/**
 * 1 is income and 2 expense. The lists send the amount without its sign, so this is the only thing
 * that tells the two apart.
 */
const direction = ({ amount }: Booking): number => (amount > 0 ? 1 : 2)

const signRecord = ({ title, time, amount }: Booking) => ({ title, createDay: time.slice(0, 10), number: amount })

/** Points and experience, and what brings them. */
export const routes: Routes = {
  'GET /api-shop/front/user/postIntegralUser': (call) => {
    const member = needMember(call)
    // What has come back from an order was neither earned nor spent.
    const gained = points(member).filter(({ title, amount }) => amount > 0 && title !== REFUNDED)
    // What was spent is found as the difference, so that a refund cancels its expense. With 1200
    // earned, 300 spent and 300 returned, the gain is 1200 and the sum of all bookings 1200, which
    // leaves 0.
    return ok({
      integral: pointsLeft(member),
      sumIntegral: sumOf(gained),
      deductionIntegral: sumOf(gained) - sumOf(points(member)),
      frozenIntegral: frozenPoints(member),
    })
  },

  'GET /api-shop/front/user/getIntegralList': (call) => {
    // Without a type, or with 0, both directions are listed.
    const asked = number(call.data.type)
    const fitting = points(needMember(call)).filter((booking) => !asked || direction(booking) === asked)
    return page(
      call,
      fitting.map((booking) => ({
        title: booking.title,
        updateTime: booking.time,
        type: direction(booking),
        integral: Math.abs(booking.amount),
      })),
    )
  },

  'GET /api-shop/front/user/integralTask': (call) => {
    const member = needMember(call)
    return ok({ novice: taskRecords(member, novice), daily: taskRecords(member, daily) })
  },

  'POST /api-shop/front/user/integralSave': (call) => {
    // The answer is the same whether or not the task brought points; the client has to read the
    // totals again to see.
    finishTask(needMember(call), call.data.id)
    return ok()
  },

  'GET /api-shop/front/user/postSignUser': (call) => {
    const member = needMember(call)
    return ok({ sumSignDay: signsOf(member).length, isDaySign: hasSigned(member), signNum: signPlace(member), integral: pointsLeft(member) })
  },

  'GET /api-shop/front/user/getSignConfig': (call) => {
    const place = signPlace(needMember(call))
    // `place` counts the days already signed in the present round. With 3, the indexes 0 to 2 are
    // marked 1 and the rest 0.
    return ok(signDays.map((integral, index) => ({ title: `第${index + 1}天`, integral, is_sgin: index < place ? 1 : 0 })))
  },

  // Asked again, because its answer was lost, it adds nothing.
  'POST /api-shop/front/user/setSignIntegral': (call) => ok({ integral: signToday(needMember(call)) }),

  'GET /api-shop/front/user/getSignList': (call) => page(call, signsOf(needMember(call)).map(signRecord)),

  // A page counts months.
  'GET /api-shop/front/user/getSignMonthList': (call) => {
    // Here the months are formed first and paged afterwards, so a month is never cut in two. A
    // time of '2024-05-17' falls under '2024年05月'.
    const months = groupBy(signsOf(needMember(call)), ({ time }) => `${time.slice(0, 4)}年${time.slice(5, 7)}月`)
    return page(
      call,
      months.map(({ name, childList }) => ({ month: name, list: childList.map(signRecord) })),
    )
  },

  'GET /api-shop/front/user/getlevelInfo': (call) => {
    needMember(call)
    return ok(levels)
  },

  'GET /api-shop/front/user/getlevelExpList': (call) =>
    page(
      call,
      experience(needMember(call)).map((booking) => ({
        title: booking.title,
        createTime: booking.time,
        type: direction(booking),
        experience: Math.abs(booking.amount),
      })),
    ),
}
