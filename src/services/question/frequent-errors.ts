import { computed, watch } from 'vue'
import { endpoint } from '@/calls'
import { useAction, useAnswer } from '@/page'
import { toast, usePage } from '@/runtime'
import type { Id } from '@/utils/ids'
import { useMembership } from './membership'
import type { MyQuestionRow } from './my-questions'
import { benefitFor, PAPER_TYPE } from './paper-types'
import { beginPaper } from './start'
import { usePracticeSubject } from './subjects'

/** A subject's paper of the questions that most learners get wrong. */
export interface HfErrorPaper {
  id: Id
  paperName: string
  /** Of its last change. */
  date: string
  questionNum: number
  remark: string
  paperScore: number
}

/** `errorRate`: how many per cent of all learners get it wrong. */
export interface FrequentError extends Pick<MyQuestionRow, 'questionId' | 'subjectId' | 'questionType' | 'materialId'> {
  title: string
  errorRate: number
}

const getNew = endpoint<HfErrorPaper | null>('POST', '/api-pro/exam/paper/getNew', { reads: { questionNum: 'number' } })
export const getFrequentErrors = endpoint<FrequentError[]>('GET', '/api-pro/exam/paper/errorQuestion')

const paperType = PAPER_TYPE.frequentErrors
const BENEFIT = benefitFor(paperType)
const NONE = '当前科目没有高频错题'
/** Larger papers have a page of their own. */
const LARGE = 300

/** The paper of the current subject, and the ways to its questions. */
export function useFrequentErrors() {
  const page = usePage()
  const subject = usePracticeSubject()
  const membership = useMembership()
  const paper = useAnswer(getNew, () => (subject.value ? { id: subject.value, paperType } : undefined))
  /** Where a subject has none, the record may be there without one. */
  const info = computed(() => (paper.data?.id ? paper.data : undefined))

  watch(
    () => paper.state,
    (state) => state === 'done' && !info.value && void toast(NONE),
  )

  const pageFor = (count: number) => (count > LARGE ? '/packages/exam/begin/examBeginMax' : '/packages/exam/begin/examBegin')

  /** Asked for once more where it hasn't come. */
  async function neededPaper(): Promise<HfErrorPaper | undefined> {
    if (!info.value) await paper.load()
    if (paper.state === 'failed') void toast(paper.reason || '网络异常请重试！')
    else if (!info.value) void toast(NONE)
    return info.value
  }

  const start = useAction(async () => {
    const found = await neededPaper()
    if (!found || !(await membership.allows(BENEFIT, subject.value))) return
    const { id, paperName: name, questionNum: questionCount, paperScore: score } = found
    const subjectId = subject.value!
    await beginPaper(page.open, { id, name, paperType, subjectId, questionCount, score }, { examType: 0 }, { isOriginal: 0, subjectId })
  })

  /** All of a paper with its solutions, or one question of it. */
  const review = useAction(async (paperKnowId: Id | undefined, questionId?: Id) => {
    if (!(await membership.allows(BENEFIT, subject.value))) return
    const count = questionId ? 1 : (await neededPaper())?.questionNum
    if (!count) return
    const query = { examType: 'paperLookAnalysis', subjectId: subject.value, questionId, lookAnalysis: 'true', paperType, paperKnowId }
    await page.open(pageFor(count), query)
  })

  return { subject, membership, paper, info, start, review }
}
