import { computed, reactive, shallowRef, watch } from 'vue'
import type { Flags, Params } from '@/calls'
import { keptChoice, useAction, useAnswer, usePager, useRows, type Options } from '@/page'
import { toast, usePage, type QueryInput } from '@/runtime'
import { useSubjectFilter } from '@/services/school/subject-filter'
import { integralSave } from '@/services/shop/user'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import { keyOf, type Id } from '@/utils/ids'
import { ANSWERS_SAVED } from './kept-answers'
import { useMembership } from './membership'
import {
  createTemp,
  getErrorCount,
  getMyQuestionKnowledgeStatistics,
  getMyQuestionPage,
  type KnowledgeStatRow,
  type ListType,
  type MyQuestionRow,
} from './my-questions'
import { beginPaper } from './start'
import { useVideoAnalysis } from './video-analysis'

interface Kind {
  /** Its newest questions, and what the number of a chapter counts. */
  newest: string
  counted: string
  again: string
  emptyChapter: string
  /** Said in place of a new paper; otherwise the service says it. */
  empty?: string
  /** What has been answered changes it; favourites wait for the learner's next choice. */
  renewal: Options
}

const mistakes = { counted: '错题', again: '重做', emptyChapter: '该章节没有错题', renewal: { renewedBy: [ANSWERS_SAVED] } }

const KINDS: Record<ListType, Kind> = {
  error: { ...mistakes, newest: '最新错题', empty: '当前错题为空' },
  myAllError: { ...mistakes, newest: '最新消灭' },
  star: { newest: '最新收藏', counted: '收藏', again: '继续', emptyChapter: '该章节没有收藏', empty: '当前收藏为空', renewal: { whenMissing: true } },
}

interface ListQuery {
  curSubjectId: string
  curSubjectName: string
  /** The major of the package that the page was opened from. */
  componentSpecialtyId: string
  isFromCourseInfo: string
  /** A points task: to practise wrong questions. */
  taskId: string
}

/**
 * One of the learner's lists of questions: as a list or by chapter, in a subject and of a type, and the ways to practise them.
 * Its page makes it, and draws it with `<MyQuestions>`.
 */
export function useQuestionList(type: ListType) {
  const page = usePage<ListQuery>()
  const session = useSession()
  const learner = useLearner()
  const { curSubjectId, curSubjectName = '', componentSpecialtyId: majorId, isFromCourseInfo, taskId } = givenIn(page.query)
  const isFromPackage = isFromCourseInfo === '1'
  const kind = KINDS[type]

  const tabIndex = keptChoice('tab', 0)
  const questionType = keptChoice('type', 0)
  const subject = useSubjectFilter(Number(curSubjectId) ? { value: curSubjectId!, label: curSubjectName } : undefined)
  const filter = (): Params | undefined => ({ type, majorId: majorId ?? learner.curMajorId, questionType: questionType.value || undefined, ...subject.params })

  /** How many there are, and under which filter. */
  const counted = shallowRef({ under: '', total: 0 })
  const countAll = computed(() => (counted.value.under === keyOf(session.uid, filter()) ? counted.value.total : undefined))

  async function getPage({ pageNum, pageSize, ...asked }: Params, flags: Flags): Promise<MyQuestionRow[]> {
    const under = keyOf(session.uid, asked)
    const reply = await getMyQuestionPage.whole({ ...asked, pageNum, pageSize }, flags)
    if (under === keyOf(session.uid, filter())) {
      const total = Number(reply.total) || 0
      // Questions have come or gone since: what follows has moved.
      const isMoved = Number(pageNum) > 1 && counted.value.under === under && counted.value.total !== total
      counted.value = { under, total }
      if (isMoved) void list.refresh()
    }
    return reply.data
  }

  // It also tells how many favourites there are.
  const list = usePager(getPage, () => (tabIndex.value && type !== 'star' ? undefined : filter()), kind.renewal)
  const chapters = useRows(getMyQuestionKnowledgeStatistics, () => (tabIndex.value ? filter() : undefined), kind.renewal)
  const count = useAnswer(getErrorCount, () => (type === 'error' ? filter() : undefined), kind.renewal)

  /** The chapters that are unfolded. */
  const opened = shallowRef<Id[]>([])
  const fold = (): void => void (opened.value = [])
  watch(() => keyOf(filter()), fold)
  if (!kind.renewal.whenMissing) page.onShow(fold)

  function openQuestion({ knowledgeId }: KnowledgeStatRow): void {
    const others = opened.value.filter((id) => id !== knowledgeId)
    opened.value = others.length < opened.value.length ? others : [...others, knowledgeId]
  }

  function changeTab(next: number): void {
    tabIndex.value = next
    fold()
    void list.refresh()
    void count.load()
  }

  const context = (): QueryInput => ({ ...subject.params, isFromCourseInfo: isFromPackage ? 1 : 0, majorId: majorId ?? learner.curMajorId })

  /** Opens questions of this list. */
  const answer = (own: QueryInput): Promise<boolean> =>
    page.open('/packages/exam/begin/examBegin', { examType: type, questionType: questionType.value, ...context(), ...own })

  function reportTask(): void {
    if (type === 'error' && taskId) integralSave(taskId)
  }

  function redo({ questionId }: MyQuestionRow): void {
    reportTask()
    void answer({ questionId })
  }

  function openChapter({ knowledgeId, num }: KnowledgeStatRow, own: QueryInput = {}): void {
    if (num > 0) void answer({ knowledgeId, ...own })
    else void toast(kind.emptyChapter)
  }

  /** Without questions there is nothing to look at or to practise. */
  function isEmpty(): boolean {
    const saysSo = Boolean(kind.empty) && countAll.value === 0
    if (saysSo) void toast(kind.empty!)
    return saysSo
  }

  const redoAll = useAction(async () => {
    if (isEmpty()) return
    reportTask()
    const paper = await createTemp(filter())
    const subjectId = subject.params.subjectId as Id
    await beginPaper(page.open, { ...paper, questionCount: paper.num, subjectId }, { examType: 0, majorId }, { isOriginal: 0, ...context() })
  })

  const membership = useMembership()
  const video = useVideoAnalysis(membership, { isFromPackage })

  /** The wrong questions that the learner has got right since. */
  function showHistory(): void {
    const origin = { isFromCourseInfo: isFromPackage ? 1 : 0, componentSpecialtyId: majorId }
    const { subjectId } = subject.params
    const query = subjectId ? { curSubjectId: subjectId as Id, curSubjectName: subject.label, ...origin } : isFromPackage ? origin : {}
    void page.open('/packages/exam/error/hisError/hisError', query)
  }

  return reactive({
    type,
    kind,
    subject,
    isFromPackage,
    tabIndex,
    questionType,
    list,
    countAll,
    chapters,
    opened,
    openQuestion,
    count,
    changeTab,
    redo,
    review: () => isEmpty() || answer({ lookAnalysis: 'true' }),
    openChapter,
    redoAll,
    membership,
    video,
    play: useAction(video.play, ({ materialId }) => materialId),
    showHistory,
  })
}

export type QuestionList = ReturnType<typeof useQuestionList>
