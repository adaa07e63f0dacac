import { expect, test } from './phone'

const COURSE = 110103

/** Where a learner writes for longer than a moment. */
const places: { name: string; address: string; tab?: string; field: string }[] = [
  { name: '评价课程', address: `/packages/course/views/evaluate/evaluate?courseId=${COURSE}`, field: '评价内容' },
  { name: '意见反馈', address: '/packages/me/pages/newFeedback/newFeedback', field: '问题描述' },
  { name: 'the shorter 意见反馈', address: '/packages/me/pages/feedback/feedback', field: '问题描述' },
  { name: '我要提问', address: `/packages/me/pages/sendQuestion/sendQuestion?id=${COURSE}`, field: '问题' },
  { name: 'a question on the play page', address: `/packages/course/views/coursePlay/coursePlay?id=${COURSE}&canplay=1`, tab: '提问', field: '输入你的问题' },
  { name: 'a bank card to withdraw to', address: '/packages/shop/pages/users/user_cash/index', field: '卡号' },
  { name: '申请学时证明', address: '/packages/course/views/applyCertificate/applyCertificate', field: '姓名' },
  { name: 'a new address', address: '/packages/shop/pages/users/user_address/index', field: '详细地址' },
]

for (const { name, address, tab, field } of places) {
  test(`${name}: a half-written text waits over a reload and the way back`, async ({ page, phone }) => {
    await phone.signInAs('owner')
    const text = phone.front.getByLabel(field)
    await phone.open(address)
    if (tab) await phone.press(tab)
    await text.fill('写到一半')
    for (const leave of [() => page.reload(), () => phone.open('/packages/me/pages/setting/setting')]) {
      await leave()
      await phone.open(address)
      if (tab) await phone.press(tab)
      await expect(text).toHaveValue('写到一半')
    }
  })
}
