import { needMember } from '../access'
import { number, same, text } from '../fields'
import { membershipFor, memberships, ownsPackageOf } from '../memberships'
import { ok, type Routes } from '../topic'

/** How often a counted benefit can be used. */
const USES = 20

/** What a question-bank membership opens. */
export const routes: Routes = {
  'GET /api-pro/exam/vip/index': (call) => {
    const membership = membershipFor(needMember(call), number(call.data.subjectId))
    return ok({
      openVip: Boolean(membership),
      vipId: membership?.vipId ?? null,
      finishTime: membership?.finishTime ?? null,
      benefits: membership?.benefits.map((code) => ({ code })) ?? [],
    })
  },

  // Whoever owns a package with the question always has uses left.
  'GET /api-pro/exam/vip/getBenefitNum': (call) => {
    const member = needMember(call)
    const { code, vipId, specialtyId } = call.data
    const isHeld = memberships(member).some((own) => same(own.vipId, vipId) && own.benefits.includes(text(code)))
    return ok(isHeld || ownsPackageOf(member, specialtyId) ? USES : 0)
  },
}
