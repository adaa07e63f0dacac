import { computed, ref, watch } from 'vue'
import { useAction } from '@/page'
import { closeTopLayer, modal, toast, usePage, type ModalOptions } from '@/runtime'
import { formatPhoneDate } from '@/utils/format-date'
import { pause } from '@/utils/time'
import type { useAttemptClock } from './clock'
import type { useGivenAnswers } from './given-answers'
import { keepHandIn, sendAnswers, waitingFor, type Source } from './kept-answers'
import { GRACE } from './paper-rules'
import { PAPER_TYPE } from './paper-types'
import { isTimedByService, type AnsweringQuery } from './query'
import type { useQuestionPages } from './question-pages'
import { RESULT } from './questions'
import { resultPage } from './result-page'

/** In ms: so long a hand-in is waited for. */
const PATIENCE = 5000
/** In ms: so long the question whether to hand in waits for what other windows have answered. */
const GLANCE = 1000

interface Options {
  query: Partial<AnsweringQuery>
  source?: Source
  isExam: boolean
  /** Answers are taken, and there is something to hand in. */
  isRunning: () => boolean
  pages: ReturnType<typeof useQuestionPages>
  clock: ReturnType<typeof useAttemptClock>
  answers: ReturnType<typeof useGivenAnswers>
  go: (place: number) => unknown
  /** Learns how the service sees the attempt. */
  renew: () => Promise<void>
}

/** Nobody goes on with these once they have left: what they are told before. */
const GIVING_UP: Record<number, string> = {
  [PAPER_TYPE.contest]: '离开后计时不停，不能再回来答题',
  [PAPER_TYPE.barrier]: '离开即放弃本次闯关，再闯需用复活卡',
}

/** How an attempt ends: by its learner, by the clock, or elsewhere. */
export function useHandIn({ query, source, isExam, isRunning, pages, clock, answers, go, renew }: Options) {
  const page = usePage()
  /** "kept": it waits on the phone, and the learner may go. */
  const state = ref<'' | 'sending' | 'kept'>('')
  /** Its clock has run out. */
  const isTimeUp = ref(false)
  let isOver = false
  let isAsking = false

  /** Returns whether the learner agrees; undefined when they have closed the question, or the attempt has ended meanwhile. */
  async function ask(question: ModalOptions): Promise<boolean | undefined> {
    isAsking = true
    const answer = await modal(question)
    isAsking = false
    return isRunning() ? answer : undefined
  }

  /** The result takes the page's place, at its next show if something lies over it. */
  function end(): void {
    isOver = true
    page.holdBack()
    if (isAsking) closeTopLayer()
    if (isTimeUp.value) void toast('考试时间到，已自动交卷')
    isTimeUp.value = false
    const { to, query: keys } = resultPage(query)
    if (page.isFront()) void page.replace(to, keys)
  }
  page.onShow(() => isOver && end())

  async function handIn(): Promise<void> {
    if (!source || state.value) return
    if (isAsking) closeTopLayer()
    answers.settleAll(true)
    const count = (wanted: number): number => pages.cells.value.filter(({ result }) => result === wanted).length
    const { battierId, arcadeDetailsId } = query
    const counts = { rightNum: count(RESULT.right), partNum: count(RESULT.partly), errorNum: count(RESULT.wrong) }
    const until = isTimedByService(query) ? Date.now() + (clock.left.value ?? 0) * 1000 + GRACE : undefined
    keepHandIn(source, { ...counts, status: isExam ? 2 : undefined, battierId, arcadeDetailsId }, clock.used(), until)
    state.value = 'sending'
    void sendAnswers()
    await pause(PATIENCE)
    state.value = 'kept'
  }

  /** Who has written a text without comparing it is led there first, if they like. */
  const askToHandIn = useAction(async () => {
    answers.settleAll()
    await Promise.race([renew(), pause(GLANCE)])
    if (!isRunning()) return
    const texts = answers.toCompare()
    const open = pages.openNum.value - texts.length
    const content = [open && `还有${open}题未做`, texts.length && `第${texts.map((place) => place + 1).join('、')}题写了答案，还没有对照自评，交卷后由系统判分`]
    const choices = texts.length ? { cancelText: '去自评', closable: true } : {}
    const answer = await ask({ title: '确定交卷？', content: content.filter(Boolean).join('；') || undefined, ...choices })
    if (answer) await handIn()
    else if (answer === false && texts.length) void go(texts[0]!)
  })

  /** Who closes the question without an answer stays in the exam. */
  async function leave(): Promise<void> {
    if (!isExam || !isRunning()) return void page.back()
    const loss = GIVING_UP[Number(query.paperType)]
    if (loss && !(await ask({ content: loss, confirmText: '离开', cancelText: '继续答题' }))) return
    const content = isTimedByService(query) && !loss ? '离开后计时不停' : undefined
    const answer = await ask({ title: '当前考试中，是否交卷？', content, confirmText: '是', cancelText: '否', closable: true })
    if (answer) return handIn()
    if (answer === false) void page.back()
  }
  watch(
    () => isExam && isRunning(),
    (isHeld) => page.holdBack(isHeld ? () => void leave() : undefined),
  )

  /** Only the service can tell a phone that has slept through the end from one whose clock was set ahead: it is asked until it answers. */
  async function endInTime(): Promise<void> {
    if (clock.left.value !== 0 || !isRunning()) return
    if (isTimedByService(query)) await Promise.race([renew(), pause(PATIENCE)])
    if (!clock.isOver() || !isRunning()) return
    isTimeUp.value = true
    void handIn()
  }
  watch(clock.left, endInTime)
  page.every(PATIENCE, endInTime)

  return {
    state,
    isTimeUp,
    end,
    askToHandIn,
    leave,
    isOver: (): boolean => isOver,
    /** Until when a hand-in that waits on the phone counts; undefined where any time will do. */
    countsUntil: computed(() => {
      const until = state.value === 'kept' && source && waitingFor(source).until
      return until ? formatPhoneDate(new Date(until), 'HH:mm') : undefined
    }),
  }
}
