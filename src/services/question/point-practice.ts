import { computed, reactive, watch } from 'vue'
import { unanswered, toLogin } from '@/calls'
import { keptChoice, onGoingOn, useAction, useRows } from '@/page'
import { usePage } from '@/runtime'
import { showLoadingCustom } from '@/store/loading'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { ANSWERS_SAVED, sendAnswers } from './kept-answers'
import { getKnowYears, type KnowledgeNode } from './knowledge'
import { useKnowledgeTree } from './knowledge-tree'
import { nextPoint } from './next-point'
import { PAPER_TYPE } from './paper-types'
import { openAttempt, startAttempt } from './start'
import type { PracticeSubject } from './subjects'

/** The newest edition of a tree, as the filter panel calls it. */
const LATEST = '最新'

interface PointQuery {
  /** The edition to begin with. */
  eId: string
  componentSpecialtyId: string
  isFromCourseInfo: string
}

/** A subject practised point by point: with all its questions, or by themselves with those of past exams. */
export function usePointPractice(paperType: number, subject: PracticeSubject) {
  const isPast = paperType === PAPER_TYPE.chapterPast
  const page = usePage<PointQuery>()
  const session = useSession()
  const { eId: opened, componentSpecialtyId: majorId, ...query } = givenIn(page.query)
  const isFromCourseInfo = query.isFromCourseInfo === '1' ? 1 : 0

  const keptEdition = keptChoice<{ year: string; eId: Id }>('edition', { year: LATEST, eId: Number(opened) || 0 })
  const edition = reactive({ ...keptEdition.value })
  watch(edition, () => (keptEdition.value = { ...edition }))
  // The year holds for the next subject too, where its edition has another id. Past questions are asked for by that alone.
  watch(
    () => subject.value,
    () => Object.assign(edition, { eId: 0, ...(isPast && { year: LATEST }) }),
    { flush: 'sync' },
  )

  const tree = useKnowledgeTree(() => ({
    subjectId: subject.value!,
    eId: edition.eId || undefined,
    majorId,
    ...(isPast ? { isReal: 1 } : { year: edition.year === LATEST ? undefined : edition.year }),
  }))

  /** Who goes on in an older edition comes with its id alone. */
  const unnamed = useRows(getKnowYears, () => (edition.eId && edition.year === LATEST ? { subjectId: subject.value } : undefined))

  /** The way to the point begun last, from its chapter on. */
  const last = keptChoice<KnowledgeNode[]>('lastPoint', [])
  const load = (): void => tree.load(last.value)
  page.onShow(load)
  page.on(ANSWERS_SAVED, () => page.isFront() && load())

  /** The attempt to go on with. In chapter practice a point that is finished, or not begun yet, starts anew. */
  const unfinished = ({ answerId, answerNum, questionNum }: KnowledgeNode): Id | undefined =>
    isPast || (answerNum > 0 && answerNum !== questionNum) ? answerId : undefined

  const begin = ({ id, questionNum }: KnowledgeNode): Promise<Id> =>
    startAttempt({ paperId: id, paperType, subjectId: subject.value, majorId, questionNum, ...(isPast ? { filterType: 2 } : { examType: 1 }) })

  /**
   * The last node of the way as the service knows it now: who comes back is faster than the answers they have just given.
   * Throws where it can't be asked, since a new attempt would hide the one that is there.
   */
  async function newest([node, above]: KnowledgeNode[]): Promise<KnowledgeNode> {
    const level = tree.levelBelow(above?.id)
    await sendAnswers()
    await level?.settled()
    if (!level?.isFresh) await level?.load()
    if (!level?.isFresh) throw unanswered()
    return level.rows.find(({ id }) => sameId(id, node!.id)) ?? node!
  }

  const start = useAction(async (path: KnowledgeNode[]) => {
    if (!session.isLogin) return void toLogin()
    last.value = path
    const known = path.at(-1)!
    const node = unfinished(known) ? known : await newest(path.toReversed())
    const answerId = unfinished(node) ?? (await begin(node))
    await openAttempt(page.open, { answerId, paperId: node.id, paperType, questionNum: node.questionNum }, { isOriginal: 0, isFromCourseInfo, majorId })
  })

  /** The report of a point leads on from here. What begins may be out of sight, so the page itself shows that it waits. */
  async function walkOn(): Promise<void> {
    if (isPast) return
    const hideLoading = showLoadingCustom()
    const path = await nextPoint(tree, last.value)
    if (path) await start(path)
    hideLoading()
  }
  onGoingOn('nextChapter', walkOn)

  /** Per cent of what has been answered: the rest is yet to come. */
  function accuracyOf({ answerNum, rightNum }: KnowledgeNode): string {
    if (!answerNum) return '0'
    const accuracy = ((rightNum / answerNum) * 100).toFixed(2)
    return isPast ? accuracy : String(Number(accuracy))
  }

  return reactive({
    edition,
    /** Unless it is the newest edition. */
    chosenYear: computed(() => (edition.year === LATEST ? unnamed.rows.find(({ id }) => sameId(id, edition.eId))?.year : edition.year)),
    tree,
    start,
    isStarting: ({ id }: KnowledgeNode): boolean => start.busy && sameId(last.value.at(-1)?.id, id),
    accuracyOf,
  })
}

export type PointPractice = ReturnType<typeof usePointPractice>
