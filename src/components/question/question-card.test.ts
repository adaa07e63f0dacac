/*
 * Mounts the question card with a stem that has two parts, a blank to fill in and a single choice,
 * and checks what is shown of the parts in an exam and in a practice test. `draw` lays a test's
 * own properties over the stem, provides the store and page that the card needs, and returns the
 * body for the assertions.
 */
import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { createPinia } from 'pinia'
import RichText from '@/components/RichText.vue'
import { OPENED_PAGE } from '@/runtime/pages/use-page'
import { QUESTION_TYPE, RESULT, type QuestionInfo } from '@/services/question/questions'
import { openPage } from '@/testing'
import QuestionCard from './QuestionCard.vue'

/**
 * Fills in what a test doesn't care about. `own` is spread last, so it wins over these values.
 */
const question = (own: Partial<QuestionInfo>): QuestionInfo => ({
  id: 1, questionType: QUESTION_TYPE.blanks, number: 1, subjectId: 11, titleContent: '题干', score: 2,
  options: [], questions: [], rightAnswer: [], answer: [], ...own,
})

const amount = question({ id: 2, titleContent: '金额是____元', answer: ['2'], result: RESULT.answered })
/**
 * This part alone has an analysis and a right answer, so those texts on the page can only stem
 * from it.
 */
const chosen = question({ id: 3, questionType: QUESTION_TYPE.single, options: [{ key: 'A', content: '甲' }], answer: ['A'], result: RESULT.right, rightAnswer: ['A'], analysis: '因为', materialId: 7 })
const stem = question({ questionType: QUESTION_TYPE.group, questions: [amount, chosen], result: RESULT.partly, peopleNum: 800 })

async function draw(own: object, play = vi.fn()): Promise<HTMLElement> {
  const { page } = openPage(() => undefined)
  document.body.innerHTML = '<div id="app"></div>'
  const head = { number: 1, total: 1, star: vi.fn(), isFromPackage: false, refuse: vi.fn() }
  // The stem is copied rather than changed, so one test's `examType` doesn't reach the next.
  const app = createApp(QuestionCard, { state: { ...stem, ...own }, framing: { play, head } })
  app.use(createPinia()).provide(OPENED_PAGE, page).component('RichText', RichText).mount('#app')
  await nextTick()
  return document.body
}

test('in an exam the parts of a stem can be changed, and tell nothing', async () => {
  const drawn = await draw({ examType: 'exam' })
  // The input belongs to the part with the blank, which is already answered, and must nevertheless
  // stay open to changes.
  expect(drawn.querySelector('input')!.readOnly).toBe(false)
  expect(drawn.textContent).not.toContain('正确答案')
})

test('where only the parts are explained, the stem still has its figures and links, and each part its video', async () => {
  const play = vi.fn()
  const drawn = await draw({ examType: 'test', isMemory: true }, play)
  // The pattern also fixes the order: the part's analysis first, then the stem's number of people,
  // then the links for questions and notes.
  expect(drawn.textContent).toMatch(/因为.*800人做过.*提问.*笔记/)
  Array.from(drawn.querySelectorAll('button')).find((button) => button.textContent!.includes('会员视频解析'))!.click()
  // Id 3 is the part. Had the card handed over the stem, it would be 1.
  expect(play).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 3 }))
})
