import { evaluationsWritten } from '../course/routes/evaluations'
import { list } from '../fields'
import { sentQuestions } from '../learning/study'
import { forgetPictures } from '../pictures'
import { leaveTeams } from '../question/team-contests'
import { allBargains } from '../shop/bargains'
import { openMoney } from '../shop/open-money'
import { ordersOf } from '../shop/orders'
import { ownReviews } from '../shop/reviews'
import { Refusal, type Call } from '../topic'
import { endSessions } from './access'
import { agreementsOf } from './agreements'
import { contractsOf } from './contracts'
import { invoiceRows } from './invoices'
import type { Member } from './members'

const NOBODY = '已注销用户'
const avatar = '/static/images/me/icon_photo.svg'

/** What the school keeps by law, as its privacy policy says: all else that it remembers of the member goes. */
const kept = ['orders', 'invoices', 'agreements', 'contracts']

/** Ends an account for good, unless money would go with it. The same person's account at another branch lives on. */
export function closeAccount(call: Call, member: Member): void {
  const { userId } = member
  const money = openMoney(call, member)
  if (money) throw new Refusal(500, `${money}，暂时不能注销`)
  endSessions(call, (session) => session.userId === userId)
  // What is kept is made of what was known of them.
  for (const order of ordersOf(member).values()) if (!order.paid) order.cancelled = true
  for (const makeOnce of [agreementsOf, invoiceRows, contractsOf]) makeOnce(member)
  leaveTeams(call, member)
  for (const name of member.memory.keys()) if (!kept.includes(name)) member.memory.delete(name)
  delete member.who
  delete member.guestPhone
  Object.assign(member, {
    isGone: true,
    account: '',
    phone: '',
    password: '',
    nickname: NOBODY,
    avatar,
    majorId: null,
    vip: false,
    courses: [],
    bookings: [],
    intentions: [],
  } satisfies Partial<Member>)
  // What they have done for others stays without their name and face.
  for (const written of [evaluationsWritten(call), sentQuestions(call)].flat())
    if (written.memberId === userId) Object.assign(written, { name: NOBODY, avatar })
  forgetPictures(call, member, [
    ...[...ordersOf(member).values()].flatMap(({ refund }) => refund.pictures),
    ...agreementsOf(member).flatMap(({ papers }) => papers.application?.wish.certificate ?? []),
    ...ownReviews(call).flatMap((review) => (review.userId === userId ? review.pics : [])),
    ...sentQuestions(call).flatMap(({ memberId, img }) => (memberId === userId ? list(img) : [])),
  ])
  const done = [ownReviews(call), allBargains(call).flatMap(({ cuts }) => cuts)].flat()
  for (const deed of done) if (deed.userId === userId) Object.assign(deed, { nickname: NOBODY, avatar })
}
