/*
 * Loads one agreement of the member, once when the module is set up, and hands the answer to the
 * page as it is.
 */
import { useAnswer } from '@/page/answers'
import { usePage } from '@/runtime'
import { selectAgreement } from '@/services/account/agreements'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** What the signed agreement says about studying a course anew. */
export const useResignPolicyModule = registerModuleCustom('resignPolicyModule', () => {
  const page = usePage<{ treatyId: string }>()
  // Read once: the treaty id stays the same for as long as the module lives, while the user id is
  // taken anew for each request.
  const { treatyId } = page.query
  const session = useSession()
  const policy = useAnswer(selectAgreement, () => ({ userId: session.uid, treatyId }), { covers: true })
  void policy.load()
  return { policy }
})
