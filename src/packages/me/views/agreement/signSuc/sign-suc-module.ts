/*
 * Loads the agreement named in the page query and offers two ways on from it: to the course that
 * was bought, or to the text of the agreement.
 */
import { useAnswer } from '@/page/answers'
import { usePage } from '@/runtime'
import { agreementQuery, selectAgreement } from '@/services/account/agreements'
import { COURSE_TYPE } from '@/services/course/courses'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** An agreement that the member has just signed. */
export const useSignSucModule = registerModuleCustom(
  'signSucModule',
  () => {
    const page = usePage<{ treatyId: string }>()
    const { treatyId } = page.query
    const session = useSession()
    const signed = useAnswer(selectAgreement, () => ({ userId: session.uid, treatyId }))
    void signed.load()

    function study(): void {
      // Until the answer is there, or if it has no order, there is no course id and a tap does
      // nothing.
      const { courseId, courseType } = signed.data?.order ?? {}
      if (!courseId) return
      if (Number(courseType) === COURSE_TYPE.package) void page.open('/packages/me/views/myCourse/mealInfo/mealInfo', { courseId })
      else void page.open('/packages/course/views/coursePlay/coursePlay', { id: courseId })
    }

    // The order id is undefined until the answer has come; the treaty id is known from the start.
    const look = (): Promise<boolean> =>
      page.open('/packages/me/views/agreement/agreementSign/agreementSign', agreementQuery(signed.data?.order?.orderId, treatyId))

    return { signed, study, look }
  },
)
