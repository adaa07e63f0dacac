import { createHash } from 'node:crypto'
import { test as base, expect, type Locator, type Page, type Route } from '@playwright/test'
import { PASSWORD, type Person, type Who } from '../demo/data/members'
import { keys } from '../src/keys'
import { pause } from '../src/utils/time'

interface Session {
  userId: number
  phone: string
}

/** Of a phone that nobody has signed up with. */
export const newNumber = (): string => '139' + String(Math.floor(Math.random() * 1e8)).padStart(8, '0')

/** What somebody reads there, or will once it is drawn: far off the screen, or only just come, a row has no inner text yet. */
export const textOf = async (place: Locator): Promise<string> => (await place.textContent())!.trim()

/** Lets a call go on only after that time, in ms. */
export const late =
  (ms: number) =>
  (route: Route): Promise<void> =>
    pause(ms).then(() => route.continue())

/** A phone of its own for each journey, so that they run side by side. */
export class Phone {
  constructor(readonly page: Page) {}

  /** The page in front. Covered pages are still there, and closed ones until they have slid away. */
  get front(): Locator {
    return this.page.locator('section[data-page]:not([inert])')
  }

  /** Where the learner is, without the query. */
  async expectPage(path: string): Promise<void> {
    await expect(this.front).toHaveAttribute('data-page', path)
  }

  /** Presses a button of the page in front. */
  async press(name: string | RegExp): Promise<void> {
    await this.front.getByRole('button', { name, exact: true }).click()
  }

  /** Answers a question that the app asks over its pages; of several the one with those words. */
  async answer(button: string, words = ''): Promise<void> {
    await this.page.locator('dialog.modal').filter({ hasText: words }).getByRole('button', { name: button, exact: true }).click()
  }

  /** What the app has stored under that key; null when nothing. */
  stored(key: string) {
    return this.page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? 'null'), key)
  }

  /** Lays down what the phone has stored, by key: before the app's next start only, not again at later ones. */
  async store(stored: Record<string, unknown>): Promise<void> {
    const mark = `prepared:${createHash('md5').update(JSON.stringify(stored)).digest('hex')}`
    await this.page.addInitScript(
      ([name, values]) => {
        if (localStorage.getItem(name)) return
        localStorage.setItem(name, 'true')
        for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
      },
      [mark, stored] as const,
    )
  }

  /** Until the app has nothing more to ask for by itself. A slow one rests for half a second on its way there, which the browser takes for the end. */
  async untilQuiet(): Promise<void> {
    let latest = Date.now()
    const note = (): void => void (latest = Date.now())
    const moments = ['request', 'requestfinished', 'requestfailed'] as const
    for (const moment of moments) this.page.on(moment as 'request', note)
    await expect.poll(() => Date.now() - latest).toBeGreaterThan(1500)
    for (const moment of moments) this.page.off(moment as 'request', note)
  }

  /** Leaves the app no room to store anything more. */
  fillStore(): Promise<void> {
    return this.page.evaluate(() => {
      for (let size = 4_000_000; size >= 1; size /= 2) {
        try {
          while (size) localStorage.setItem(`filled${localStorage.length}`, 'x'.repeat(size))
        } catch {
          // As much as that doesn't fit any more.
        }
      }
    })
  }

  /** Opens an address of the app. Unless `fresh`, its first-launch guide has been seen before. */
  async open(address = '/', { fresh = false } = {}): Promise<void> {
    if (!fresh) await this.store({ startFlag: true, protrolFlag: true })
    await this.page.goto('/mobile' + address)
  }

  /** Opens the phone's settings and presses one of their buttons, by key: a finger so quick would count as an impatient one. */
  async settings(button: string): Promise<void> {
    await this.page.keyboard.press('F2')
    await this.page.getByRole('button', { name: button }).press('Enter')
  }

  /** The app leaves the foreground and returns. */
  returnToApp = (): Promise<void> => this.settings('离开应用再返回')

  openSample = (): Promise<void> => this.settings('打开示例页面')

  /** One finger across the middle of the screen. */
  async swipeLeft(): Promise<void> {
    const finger = await this.page.context().newCDPSession(this.page)
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
      finger.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 400 }] })
    await touch('touchStart', 340)
    for (const x of [280, 200, 120, 40]) await touch('touchMove', x)
    await touch('touchEnd')
  }

  /** The code of the newest SMS to that number. */
  async receiveCode(phone: string): Promise<string> {
    const messages: { text: string }[] = await (await this.page.request.get('/demo/outbox', { params: { phone } })).json()
    return /\d{4,6}/.exec(messages[0]?.text ?? '')?.[0] ?? ''
  }

  /** Signs up a new member and signs them in. */
  async signUp(orgId = 1184): Promise<Session> {
    const phone = newNumber()
    await this.page.request.post('/api-pro/common/sendCode', { data: { phone } })
    return { phone, ...(await this.signIn({ grant_type: 'sms', phone, code: await this.receiveCode(phone), userType: 'app' }, orgId)) }
  }

  /**
   * Somebody like that seeded person, with an account and a phone of their own: whatever happens to them troubles nobody else.
   * They have read the school's warning of fraud, unless `warned` is false.
   */
  async personLike(who: Who, { warned = true } = {}): Promise<Person> {
    return (await this.page.request.post('/demo/people', { data: { like: who, warned } })).json()
  }

  /** Fills in the login page, which is in front. */
  async logIn(account: string): Promise<void> {
    await this.expectPage('/packages/shop/pages/users/login/index')
    await this.front.getByLabel('请输入账号/手机号').fill(account)
    await this.front.getByLabel('请输入密码').fill(PASSWORD)
    await this.front.getByRole('checkbox').check()
    await this.press('立即登录')
  }

  /** Until the app knows who has signed in. Who leaves it before, though a token is there, comes back as a guest at first. */
  async untilSignedIn(): Promise<void> {
    await expect.poll(async () => (await this.stored('userInfo'))?.userId).toBeTruthy()
  }

  /** Signs up a new member on the login page, which is in front. */
  async signUpThere(): Promise<void> {
    const phone = newNumber()
    await this.press('使用手机号快捷登录/注册')
    await this.front.getByPlaceholder('输入手机号码').fill(phone)
    await this.press('发送验证码')
    await expect(this.page.getByText('验证码发送成功')).toBeVisible()
    await this.front.getByPlaceholder('请输入验证码').fill(await this.receiveCode(phone))
    await this.front.getByRole('checkbox').check()
    await this.press('登录或注册')
  }

  /** Signs in somebody like that seeded person. */
  async signInAs(who: Who, choices?: { warned: boolean }): Promise<Person & { userId: number }> {
    const person = await this.personLike(who, choices)
    const session = await this.signIn({ grant_type: 'password', userName: person.account, password: PASSWORD }, person.schools[0])
    return { ...person, ...session }
  }

  /** The answer to a login that the phone doesn't know of. */
  async beginSession(params: Record<string, string>, orgId = 1184) {
    const answer = await this.page.request.get('/auth/oauth/token', {
      params: { client_id: keys.clientId, client_secret: keys.clientSecret, scope: 'server', ...params },
      headers: { orgId: String(orgId) },
    })
    const session = await answer.json()
    expect(session.access_token).toBeTruthy()
    return session
  }

  /** Keeps a new session on the phone, as a login would. */
  async signIn(params: Record<string, string>, orgId?: number): Promise<{ userId: number }> {
    const { access_token, refresh_token, expires_in, user_id } = await this.beginSession(params, orgId)
    const answer = await this.page.request.get('/api-shop/front/user', { headers: { Authorization: `Bearer ${access_token}`, 'Admin-Token': access_token } })
    const member = (await answer.json()).data
    const { majorId: value, specialtyId } = member.majorObject ?? {}
    await this.store({
      token: access_token,
      refresh_token,
      expires_in,
      refresh_token_expires_in: Date.now() + (expires_in - 3600) * 1000,
      userInfo: member,
      // What a journey stores as the current exam was chosen since.
      memberExam: value ? { value, label: member.majorObject.majorName, ...(specialtyId && member.majorObject) } : null,
    })
    return { userId: user_id }
  }

  /** Meets the next such call, and no later one. What still happens to it once its page has closed is no failure. */
  async once(call: string | RegExp, meet: (route: Route) => unknown): Promise<void> {
    let isMet = false
    await this.page.route(call, async (route) => {
      if (isMet) return route.fallback()
      isMet = true
      try {
        await meet(route)
      } catch (error) {
        if (!this.page.isClosed()) throw error
      }
    })
  }

  /** The next such call gets through, but its answer doesn't. */
  loseAnswer = (call: string): Promise<void> => this.once(call, (route) => route.fetch().then(() => route.abort()))

  /** Follows a link to the app that somebody has been sent. */
  async follow(link: string): Promise<void> {
    await this.store({ startFlag: true, protrolFlag: true })
    await this.openDesk()
    await this.page.getByRole('link', { name: link, exact: true }).click()
  }

  /** The page of the school's people, with all that it folds away. */
  async openDesk(): Promise<void> {
    await this.page.goto('/demo')
    await this.page.locator('details').evaluateAll((folds) => folds.forEach((fold) => fold.setAttribute('open', '')))
  }

  /** The same in a window of their own: a tab beside the phone's would leave that in the background. */
  async atDesk(job: (desk: Page) => Promise<unknown>): Promise<void> {
    const desk = await this.page.context().browser()!.newPage()
    await new Phone(desk).openDesk()
    await job(desk)
    await desk.close()
  }

  /** Somebody there answers what those words name. */
  answerAtDesk = (words: string, answer: string): Promise<void> =>
    this.atDesk(async (desk) => {
      const button = desk.getByRole('listitem').filter({ hasText: words }).getByRole('button', { name: answer })
      await button.click()
      await expect(button).toHaveCount(0)
    })

  /** The member's login is over, which the phone doesn't know yet. */
  async endSession(): Promise<void> {
    await this.page.request.delete('/auth/token/logout', { headers: { Authorization: `Bearer ${await this.stored('token')}` } })
  }
}

export const test = base.extend<{ phone: Phone }>({
  phone: async ({ page, context }, use) => {
    await use(new Phone(page))
    // An answer still on its way at the end is no failure.
    for (const routed of [...context.pages(), context]) await routed.unrouteAll({ behavior: 'ignoreErrors' })
  },
})

export { expect }
