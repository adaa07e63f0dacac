import { reactive, ref, watch } from 'vue'
import { useAction, useAnswer } from '@/page'
import { toast, usePage } from '@/runtime'
import { ANSWERS_SAVED } from '@/services/question/kept-answers'
import { useMembership } from '@/services/question/membership'
import { benefitFor, PAPER_TYPE } from '@/services/question/paper-types'
import { paperApi } from '@/services/question/papers'
import { getOrderSimple, getSequentialPaper, type SequentialPaper, type VariantPaper } from '@/services/question/sequential'
import { beginPaper, openAttempt, startPaper, type StartedPaper } from '@/services/question/start'
import { usePracticeSubject } from '@/services/question/subjects'
import { useSettings } from '@/services/school/settings'
import { useSchool } from '@/store/school'
import { givenIn } from '@/utils/given'

const { sequential, condensed, random } = PAPER_TYPE
export type Kind = typeof sequential | typeof condensed | typeof random

interface OrderQuery {
  /** The major of the package that the page was opened from. */
  componentSpecialtyId: string
  isFromCourseInfo: string
}

/** All questions of a subject in their order, and two shorter ways through them. */
export function useSequentialPractice() {
  const page = usePage<OrderQuery>()
  const school = useSchool()
  const { componentSpecialtyId: majorId, isFromCourseInfo } = givenIn(page.query)
  const subject = usePracticeSubject({ isGiven: true })
  const membership = useMembership()

  const settings = useSettings()
  const paper = useAnswer(
    getSequentialPaper,
    () => (!school.isAuditHide && subject.value ? { id: subject.value, paperType: sequential, majorId } : undefined),
    { renewedBy: [ANSWERS_SAVED] },
  )
  const simple = useAnswer(getOrderSimple, () => (paper.data?.id ? { paperId: paper.data.id, majorId } : undefined))
  watch(
    () => paper.data,
    (answered) => answered && !answered.id && void toast('当前科目没有顺序练习'),
  )

  const started = { examType: 0, majorId }
  const origin = (isOriginal: unknown = 0) => ({ isOriginal, subjectId: subject.value, majorId, isFromCourseInfo })

  const ofKind = (variant: VariantPaper, paperType: Kind): StartedPaper => ({ ...variant, paperType, subjectId: subject.value! })
  const whole = (): StartedPaper => ofKind(paper.data as SequentialPaper & VariantPaper, sequential)

  /** The latest attempt goes on. Only the service's answer that there is none lets a new one begin: that hides the others. */
  async function goOn(): Promise<void> {
    const { id: paperId, paperType, questionCount: questionNum } = whole()
    const last = await paperApi.getLastExamHis({ paperId, paperType }, { noLoading: true })
    const { isOriginal } = paper.data!
    if (last?.id) await openAttempt(page.open, { answerId: last.id, paperId, paperType, questionNum }, origin(isOriginal))
    else await beginPaper(page.open, whole(), started, origin(isOriginal))
  }

  async function startShorter(kind: Kind): Promise<void> {
    const draw = () => getOrderSimple({ paperId: whole().id, majorId, random: 1 }, { noLoading: true })
    const shorter = kind === condensed ? simple.data : await draw()
    if (shorter?.id) await beginPaper(page.open, ofKind(shorter, kind), started, origin())
    else if (kind === condensed) throw '试卷没有设置精简题！'
  }

  const pressed = ref<Kind>()
  const start = useAction(async (kind: Kind) => {
    // What was answered in an attempt that is just being cleared would be lost.
    if (clear.busy) return
    pressed.value = kind
    if (isFromCourseInfo !== '1' && !(await membership.allows(benefitFor(kind), subject.value))) return
    await (kind === sequential ? goOn() : startShorter(kind))
  })

  /** A new attempt without answers takes the place of the old one. */
  const clear = useAction(async () => {
    if (start.busy) return
    await startPaper(whole(), started)
    void toast('已清除做题记录！')
    await paper.load()
  })

  return reactive({ subject, settings, paper, simple, membership, start, isStarting: (kind: Kind) => start.busy && pressed.value === kind, clear })
}
