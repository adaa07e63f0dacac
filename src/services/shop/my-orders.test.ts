/*
 * Builds orders by changing a few fields of a paid one, and checks which actions their state, kind
 * and school leave.
 */
import { expect, test } from 'vitest'
import { allowedActions, type OrderInfo } from './my-orders'

const paid = { paid: true, type: 0, refundStatus: 0, deliveryType: '', pinkId: 0, combinationId: 0, bargainId: 0, seckillId: 0 }
const sent = { ...paid, deliveryType: 'express' }
const course = { ...paid, type: 1, deliveryType: 'fictitious' }

// The third column has the actions in the order of the rules in `allowedActions`, since the joined
// text is compared; empty means none.
test.each<[state: string, order: object, allowed: string]>([
  ['unpaid', { ...paid, paid: false, status: 0 }, 'cancel pay'],
  ['unpaid, of a group', { ...paid, paid: false, status: 0, pinkId: 3 }, 'cancel pay group'],
  ['to be sent', { ...paid, status: 0 }, 'refund'],
  ['on its way', { ...sent, status: 1 }, 'refund logistics take'],
  ['on its way with a deliverer', { ...sent, deliveryType: 'send', status: 1 }, 'refund take'],
  ['to be reviewed', { ...sent, status: 2 }, 'refund logistics'],
  ['done', { ...sent, status: 3 }, 'refund logistics delete again'],
  ['done, from a seckill', { ...sent, status: 3, seckillId: 5 }, 'refund logistics delete'],
  ['done, from a bargain', { ...sent, status: 3, bargainId: 5 }, 'refund logistics delete'],
  ['done, of a group', { ...sent, status: 3, combinationId: 5, pinkId: 3 }, 'refund group logistics delete'],
  ['a course to be reviewed', { ...course, status: 2 }, ''],
  ['a course that is done', { ...course, status: 3 }, 'delete'],
  ['in a refund', { ...sent, status: 1, refundStatus: 1, pinkId: 3 }, ''],
  ['refunded', { ...sent, status: 3, refundStatus: 2 }, ''],
])('an order that is %s allows as much', (_, order, allowed) => {
  // 300 stands for a school other than 966, so the school doesn't hold back `refund` in these
  // cases.
  expect(allowedActions(order as OrderInfo, 300).join(' ')).toBe(allowed)
})

test('one school gives nothing back, however its id comes', () => {
  const order = { ...sent, status: 3 } as unknown as OrderInfo
  // The id has to match as a number and as a string. Only `refund` drops out: the same order has
  // it in the "done" case above.
  for (const school of [966, '966']) expect(allowedActions(order, school)).toEqual(['logistics', 'delete', 'again'])
})
