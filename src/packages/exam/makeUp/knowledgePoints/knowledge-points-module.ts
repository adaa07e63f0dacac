/*
 * Ties the chosen knowledge points to a practice subject. If the query names none and the page
 * wasn't open before, the learner is asked once the page is ready, and the points start anew with
 * that.
 */
import { usePage } from '@/runtime'
import { useChosenPoints } from '@/services/question/chosen-points'
import { usePracticeSubject } from '@/services/question/subjects'
import { registerModuleCustom } from '@/store/page-module'
import { givenIn } from '@/utils/given'

function knowledgePoints() {
  const page = usePage<{ curSubjectId: string }>()
  const isGiven = Boolean(givenIn(page.query).curSubjectId)
  const subject = usePracticeSubject({ isGiven: true })
  // Nobody has said which subject it is about, so the learner does.
  const asks = !isGiven && !page.wasOpen
  if (asks) page.onReady(() => void subject.choose())
  return { subject, points: useChosenPoints(subject, { anew: asks }) }
}

export const useKnowledgePointsModule = registerModuleCustom('knowledgePointsModule', knowledgePoints)
