/*
 * Reports the membership that covers a subject and how often a single benefit can still be used.
 */
import { needMember } from '../access'
import { number, same, text } from '../fields'
import { membershipFor, memberships, ownsPackageOf, usesLeft } from '../memberships'
import { majorOfSubject } from '../papers'
import { ok, type Routes } from '../topic'

/** Questions to teachers, for whoever owns a package with the question: there are always some left. */
const ALWAYS = 20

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

  'GET /api-pro/exam/vip/getBenefitNum': (call) => {
    const member = needMember(call)
    const { code, vipId, subjectId, specialtyId } = call.data
    // Owning a package comes first, so it gives the fixed number even without a membership. The
    // major follows from the subject; the one sent along counts only when the subject leads to
    // none.
    if (same(code, 'A100') && ownsPackageOf(member, majorOfSubject(number(subjectId))?.majorId ?? specialtyId)) return ok(ALWAYS)
    // Searches the member's own memberships only, so a foreign or unknown id yields 0.
    const membership = memberships(member).find((own) => same(own.vipId, vipId))
    return ok(membership ? usesLeft(membership, text(code)) : 0)
  },
}
