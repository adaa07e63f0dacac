import { open, withPhone } from './slow-phone.mjs'

/** Papers of 初级会计实务: an ordinary one, and one with 2,000 questions. */
const PAPERS = { 27: 1401101, 2000: 1401108 }

/** From a tap on the button of that text until the wanted element shows, in ms. */
const tap = (page, text, wanted) =>
  page.evaluate(
    async ([label, selector]) => {
      const front = document.querySelector('section[data-page]:not([inert])')
      const before = document.querySelector(selector)
      const start = performance.now()
      Array.from(front.querySelectorAll('button'))
        .find(({ textContent }) => textContent.trim().startsWith(label))
        .click()
      const isThere = () => document.querySelector(selector) && document.querySelector(selector) !== before
      while (!isThere()) await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - start
    },
    [text, wanted],
  )

const QUESTION = '[data-page*="examBegin"]:not([inert]) .pane:not([inert]) .question-frame'

/** Of a paper with so many questions: from 练习模式 to the first one, to the next one, and to the answer card, in ms. */
export const measureAnswering = (browser, questions) =>
  withPhone(browser, { slow: true }, async (page) => {
    const { account } = await (await page.request.post(`http://localhost:${process.env.PORT}/demo/people`, { data: { like: 'learner' } })).json()
    await open(page, `/packages/exam/examInfo/examInfo?type=0&id=${PAPERS[questions]}`)
    await page.getByRole('button', { name: '练习模式' }).click()
    await page.getByLabel('请输入账号/手机号').fill(account)
    await page.getByLabel('请输入密码').fill('Xuexi123')
    await page.getByRole('checkbox').check()
    await page.getByRole('button', { name: '立即登录' }).click()
    await page.getByRole('button', { name: '练习模式' }).waitFor()
    await page.waitForTimeout(2000)
    const first = await tap(page, '练习模式', QUESTION)
    await page.waitForTimeout(2000)
    const next = await tap(page, '下一题', QUESTION)
    await page.waitForTimeout(1000)
    return [first, next, await tap(page, '答题卡', '.answer-sheet .answer-cell')]
  })
