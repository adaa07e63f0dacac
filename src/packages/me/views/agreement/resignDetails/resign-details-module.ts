/*
 * Reads one agreement by the treaty id in the page query, again at each show, and derives the
 * pictures of the application from it.
 */
import { computed } from 'vue'
import { useAnswer } from '@/page/answers'
import { usePage } from '@/runtime'
import { selectAgreement } from '@/services/account/agreements'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'

/** A member's application to study a course anew. */
export const useResignDetailsModule = registerModuleCustom('resignDetailsModule', () => {
  const page = usePage<{ treatyId: string }>()
  const { treatyId } = page.query
  const session = useSession()
  const list = useAnswer(selectAgreement, () => ({ userId: session.uid, treatyId }), { covers: true })
  // Splitting an empty text gives one empty entry, which `filter` removes: '' becomes [], and
  // 'a,,b' becomes ['a', 'b'].
  const imageArr = computed(() => (list.data?.memberAgreement.certificate ?? '').split(',').filter(Boolean))
  // The school may have decided meanwhile.
  page.onShow(list.load)
  return { list, imageArr }
})
