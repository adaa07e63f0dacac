/*
 * Opens the panel with different properties, taps through it and compares the one object that its
 * page is told on closing. The service that fetches the years of knowledge points is replaced, so
 * the panel gets a single year, 2026, for whatever subject it asks about. `choose` does the whole
 * round, and the table below holds the taps and the expected choice.
 */
import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import MainButton from '@/components/MainButton.vue'
import { OPENED_PAGE } from '@/runtime/pages/use-page'
import { useSchool } from '@/store/school'
import { openPage } from '@/testing'
import SelectRequirement from './SelectRequirement.vue'

/**
 * `vi.mock` is moved above the imports, so the function it uses has to be hoisted too. The id is
 * the subject's plus 1: subject 11 gives 12, which is the `eId` expected when 2026 is tapped.
 */
const getKnowYears = vi.hoisted(() => vi.fn(async ({ subjectId }: { subjectId: number }) => [{ id: subjectId + 1, year: '2026' }]))
vi.mock('@/services/question/knowledge', () => ({ getKnowYears }))

/** Draws the panel, taps on choices and then on 确定, and returns what its page is told. */
async function choose(props: Record<string, unknown>, ...taps: string[]): Promise<unknown> {
  const { page } = openPage(() => useSchool())
  document.body.innerHTML = '<div id="app"></div>'
  const onCloseDrawer = vi.fn()
  createApp(SelectRequirement, { ...props, onCloseDrawer }).provide(OPENED_PAGE, page).component('MainButton', MainButton).mount('#app')
  // The confirming button is simply the last tap, so it is pressed even when a row has no taps.
  for (const text of [...taps, '确定']) {
    // The years are answered asynchronously, so a button may not be there yet; each tap waits
    // until its text appears.
    await vi.waitFor(() => expect(document.body.textContent).toContain(text))
    Array.from(document.querySelectorAll('button')).find((button) => button.textContent!.trim() === text)!.click()
    await nextTick()
  }
  // The first argument of the first call. If the panel never told its page anything, this throws.
  return onCloseDrawer.mock.calls[0]![0]
}

const selectData = { typeList: ['全部', '真题'], yearList: ['全部', '2027'] }
const law = { value: 12, label: '经济法' }

// `type` is the position in `typeList`, so 真题 gives 1. A year that was only kept goes back without
// its id, as `eId` 0; tapping it gives 12. Choosing another subject gives up the year and answers
// '2020' with `eId` 0, together with the whole entry of that subject.
test.each([
  ['nothing tapped', { yearStr: '全部', selectData }, [], { type: 0, year: '全部', subjectData: null }],
  ['type and year', { yearStr: '全部', selectData }, ['真题', '2027'], { type: 1, year: '2027', subjectData: null }],
  ['a year of knowledge points', { isChapter: true, curSubjectId: 11, selectData }, ['2026'], { type: 0, year: '2026', eId: 12, subjectData: null }],
  ['a year kept from another subject', { isChapter: true, curSubjectId: 11, yearStr: '2026', selectData }, [], { type: 0, year: '2026', eId: 0, subjectData: null }],
  ['the newest instead of it', { isChapter: true, curSubjectId: 11, yearStr: '2026', selectData }, ['最新'], { type: 0, year: '最新', eId: 0, subjectData: null }],
  ['another subject', { isChapter: true, curSubjectId: 11, selectData: { ...selectData, subjectList: [law] } }, ['经济法'], { type: 0, year: '2020', eId: 0, subjectData: law }],
])('%s', async (_, props, taps, choice) => {
  expect(await choose(props, ...taps)).toEqual(choice)
})
