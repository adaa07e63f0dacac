/*
 * Offers three ways to practise a subject: the full paper, a condensed one and a random draw. The
 * subject decides the full paper, whose id in turn asks for the condensed one, so both follow a
 * change of subject. Starting checks the membership, then either finds the attempt to go on with
 * or begins a new one, and opens the answering page with its id. Starting and clearing lock each
 * other out, as both may create an attempt.
 */
import { ref, watch } from 'vue'
import { useAction } from '@/page/action'
import { useAnswer } from '@/page/answers'
import { toast, usePage } from '@/runtime'
import { ANSWERS_SAVED } from '@/services/question/kept-answers'
import { useMembership } from '@/services/question/membership'
import { PAPER_TYPE } from '@/services/question/paper-types'
import { paperApi } from '@/services/question/papers'
import { getOrderSimple, getSequentialPaper, type SequentialPaper, type VariantPaper } from '@/services/question/sequential'
import { answeringPage, startPaper } from '@/services/question/start'
import { usePracticeSubject } from '@/services/question/subjects'
import { registerModuleCustom } from '@/store/page-module'
import { useSchool } from '@/store/school'
import { givenIn } from '@/utils/given'
import type { Id } from '@/utils/ids'

const { sequential, condensed, random } = PAPER_TYPE
export type Kind = typeof sequential | typeof condensed | typeof random

/** Of the membership: what each kind needs. */
const BENEFITS: Record<Kind, string> = { [sequential]: 'B101', [condensed]: 'A102', [random]: 'A103' }

interface OrderQuery {
  /** The major of the package that the page was opened from. */
  componentSpecialtyId: string
  isFromCourseInfo: string
}

/** All questions of a subject in their order, and two shorter ways through them. */
function useOrder() {
  const page = usePage<OrderQuery>()
  const school = useSchool()
  const { componentSpecialtyId: majorId, isFromCourseInfo } = givenIn(page.query)
  const subject = usePracticeSubject({ isGiven: true })
  const membership = useMembership()

  const paper = useAnswer(
    getSequentialPaper,
    () => (!school.isAuditHide && subject.value ? { id: subject.value, paperType: sequential, majorId } : undefined),
    { renewedBy: [ANSWERS_SAVED] },
  )
  // Hangs on the answer above: while that has no id there are no parameters here, and a new paper
  // id gives new ones.
  const simple = useAnswer(getOrderSimple, () => (paper.data?.id ? { paperId: paper.data.id, majorId } : undefined))
  watch(() => paper.data, (answered) => answered && !answered.id && void toast('当前科目没有顺序练习'))

  const open = (answerId: Id, paperType: Kind, { id: paperId, questionCount: questionNum }: VariantPaper): Promise<boolean> => {
    // A sequential start has been through whole(), so the paper is there; the shorter kinds pass 0
    // instead.
    const isOriginal = paperType === sequential ? paper.data!.isOriginal : 0
    const { to, query } = answeringPage(
      { answerId, paperId, paperType, questionNum },
      { isOriginal, subjectId: subject.value, majorId, isFromCourseInfo },
    )
    return page.open(to, query)
  }

  const begin = (started: VariantPaper, paperType: Kind): Promise<Id | undefined> =>
    startPaper({ ...started, paperType, subjectId: subject.value! }, { examType: 0, majorId })

  // Needs a loaded paper: the cast checks nothing, and callers read its id straight away.
  const whole = (): VariantPaper => paper.data as SequentialPaper & VariantPaper

  /** The latest attempt goes on. Only the service's answer that there is none lets a new one begin: that hides the others. */
  async function goOn(): Promise<void> {
    const { id } = whole()
    const { code, data } = await paperApi.getLastExamHis({ paperId: id, paperType: sequential }, { noLoading: true })
    // A failed request must not pass for "no attempt yet", or the next line would begin a new one
    // over the learner's answers.
    if (code !== 200) return
    const answerId = data?.id ?? (await begin(whole(), sequential))
    if (answerId) await open(answerId, sequential, whole())
  }

  // The condensed paper was already fetched with the page, while a random one is asked for at each
  // start, so that every press is a new request.
  async function shorterPaper(kind: Kind): Promise<VariantPaper | null | undefined> {
    if (kind === condensed) return simple.data
    const { code, data } = await getOrderSimple({ paperId: whole().id, majorId, random: 1 }, { noLoading: true })
    return code === 200 ? data : undefined
  }

  async function startShorter(kind: Kind): Promise<void> {
    const started = await shorterPaper(kind)
    if (!started?.id) return void (kind === condensed && toast('试卷没有设置精简题！'))
    const answerId = await begin(started, kind)
    if (answerId) await open(answerId, kind, started)
  }

  const pressed = ref<Kind>()
  const start = useAction(async (kind: Kind) => {
    // What was answered in an attempt that is just being cleared would be lost.
    if (clear.busy) return
    // Stays set after the start has ended, which is why isStarting also asks for start.busy.
    pressed.value = kind
    // Opened with isFromCourseInfo '1', the page skips the membership question altogether;
    // otherwise a refusal ends the start before any attempt is looked up or made.
    if (isFromCourseInfo !== '1' && !(await membership.allows(BENEFITS[kind], subject.value))) return
    await (kind === sequential ? goOn() : startShorter(kind))
  })

  /** A new attempt without answers takes the place of the old one. */
  const clear = useAction(async () => {
    // Without an id from begin nothing was replaced, so neither the message nor the reload
    // follows.
    if (start.busy || !(await begin(whole(), sequential))) return
    void toast('已清除做题记录！')
    await paper.load()
  })

  return { subject, paper, simple, membership, start, isStarting: (kind: Kind) => start.busy && pressed.value === kind, clear }
}

export const useOrderModule = registerModuleCustom('orderModule', useOrder)
