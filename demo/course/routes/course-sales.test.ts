/*
 * Follows courses from their page through the shop to the member who owns them, and checks what
 * opens for whom on the way. Prices are compared between the course page, the shop and the
 * checkout, and ownership is read back from useStatus after paying. The other tests take what the
 * API hands out, such as replays, live rooms, pictures and QR codes, and open it with and without
 * the right to it.
 */
import { encodeQR } from 'qr'
import { describe, expect, it } from 'vitest'
import { address, ask, logIn, openAs, signUp } from '../../testing'
import { withTicket } from '../tickets'

interface Row {
  courseId: number
  goodsId: number
  className: string
}

const infoOf = async (courseId: number, data: object = {}, token?: string) =>
  (await ask('GET /api-pro/school/course/info', { courseId, ...data }, { token })).body.data

/** The course of an exam with that kind of class. */
async function courseOf(className: string): Promise<Row> {
  // Takes the first row with that class name. Several tests rely on such a course being there:
  // without one they stop at the first field they read.
  const { body } = await ask('GET /api-pro/school/course/list', { majorId: 1401, pageSize: 500 })
  return body.rows.find((row: Row) => row.className === className)
}

/**
 * The answer is an object, of which only the values count here. Their order matters to the test of
 * two classes, which takes the plain one first and the guided one second.
 */
const skusOf = async (id: number): Promise<{ id: number; relevanceCourseId: number; price: string }[]> =>
  Object.values((await ask('GET /api-shop/front/store/getProductDetail', { id })).body.data.productValue)

/**
 * Two requests, as in the shop: the first makes a pre-order and returns its number, the second
 * loads what it costs. The number is returned too, because creating the order needs it. A line may
 * replace the quantity of 1.
 */
async function checkout(line: object, token: string) {
  const orderDetails = [{ productNum: 1, ...line }]
  const { body } = await ask('POST /api-shop/front/order/preOrderApi', { preOrderType: 'buyNow', orderDetails }, { token })
  const { preOrderNo } = body.data
  return { preOrderNo, ...(await ask('GET /api-shop/front/order/loadPreOrderApi', { preOrderNo }, { token })).body.data.orderInfoVo }
}

it('a self-study course costs at the checkout what its page says for that province', async () => {
  const { access_token: token } = await logIn('selfStudy')
  const course = await infoOf(43110102)
  const [sku] = await skusOf(course.goodsId)
  const prices = new Set<number>()
  for (const { id: regionId, name } of course.regionList) {
    const { salePrice } = await infoOf(43110102, { regionId })
    // The sku stays the same throughout, so a difference in price can come only from the province.
    const order = await checkout({ productId: course.goodsId, attrValueId: sku!.id, regionId, regionName: name }, token)
    expect(order).toMatchObject({ payFee: salePrice.toFixed(2), orderDetailList: [{ sku: name }] })
    prices.add(salePrice)
  }
  // Without this the loop would also pass if the provinces all cost the same.
  expect(prices.size).toBe(3)
  // A region id that leads to no price of its own must give the price that is told without a
  // region.
  expect((await infoOf(43110102, { regionId: 11 })).salePrice).toBe(course.salePrice)
})

it('who buys one of two classes owns that one alone', async () => {
  const { goodsId } = await courseOf('督学班')
  const [plain, guided] = await skusOf(goodsId)
  // The purchase is made by a new person like the buyer, so it changes nothing for tests that log
  // in as the buyer.
  const { body: person } = await ask('POST /demo/people', { like: 'buyer' })
  const { access_token: token } = await signUp(person.phone)
  const { preOrderNo, payFee, addressId } = await checkout({ productId: goodsId, attrValueId: guided!.id }, token)
  expect(payFee).toBe(guided!.price)
  // If both cost the same, the check above couldn't tell which of the two was charged.
  expect(guided!.price).not.toBe(plain!.price)
  const { orderNo } = (await ask('POST /api-shop/front/order/orderCreate', { preOrderNo, addressId, payType: 'yue' }, { token })).body.data
  await ask('POST /api-shop/front/order/orderPay', { orderNo, payType: 'yue' }, { token })
  // The sku leads back to its course by relevanceCourseId, so both classes can be asked for their
  // status: 0 is not owned, 2 is owned.
  const status = async ({ relevanceCourseId }: { relevanceCourseId: number }) => (await infoOf(relevanceCourseId, {}, token)).useStatus
  expect([await status(plain!), await status(guided!)]).toEqual([0, 2])
})

it('only a task course asks: something with one right answer, then with two', async () => {
  const rightOnes = async (className: string): Promise<number[]> => {
    const { chapters } = await infoOf((await courseOf(className)).courseId)
    const { data } = (await ask('GET /api-pro/school/course/videoQuestions', { chapterId: chapters[0].childrens[0].chapterId })).body
    // The answers come as JSON within JSON, hence the second parse. The result has one number per
    // question: [1, 2] means two questions, the second with two right options.
    return data.map(({ answers }: { answers: string }) => JSON.parse(answers).filter((option: { isright: number }) => option.isright).length)
  }
  expect(await rightOnes('任务课')).toEqual([1, 2])
  expect(await rightOnes('复盘营')).toEqual([])
})

it('what a paid film asks, and the replay of a paid live lesson, are for who has bought the course', async () => {
  const { access_token: token } = await logIn('owner')
  const { lives } = await infoOf(110101)
  const infos = await Promise.all(lives.map(({ courseId }: Row) => infoOf(courseId, {}, token)))
  // Not every live course need have a replay: the records of all of them are joined, and the first
  // is taken.
  const { replayUrl } = infos.flatMap(({ chapters }) => chapters[0].childrens[0].records)[0]
  const opened = [await openAs(token, replayUrl), await openAs(undefined, replayUrl)]
  expect(opened.map(({ status }) => status)).toEqual([200, 403])
  const trial = await infoOf((await courseOf('直播体验')).courseId)
  // A code that the member has scanned with another phone.
  const room = new URL(replayUrl).searchParams.get('roomid')
  // The bare room address is refused without a token, while the same address with a ticket opens.
  // So a phone that isn't logged in can follow a scanned code.
  expect((await openAs(undefined, `/watch/${room}`)).status).toBe(403)
  expect((await openAs(undefined, withTicket(`/watch/${room}`))).status).toBe(200)
  // The room of the trial class needs neither token nor ticket.
  expect((await openAs(undefined, `/watch/${trial.chapters.at(-1).childrens[0].liveNo}`)).status).toBe(200)

  const { chapters } = await infoOf((await courseOf('任务课')).courseId)
  const codeOf = async ({ chapterId }: { chapterId: number }) => (await ask('GET /api-pro/school/course/videoQuestions', { chapterId })).body.code
  // In the same course, a guest gets the questions of the first lesson and is refused those of the
  // last.
  expect([await codeOf(chapters[0].childrens[0]), await codeOf(chapters.at(-1).childrens[0])]).toEqual([200, 500])
})

it.each([
  ['a cover', `${address}/static/covers/140103.svg`, 200],
  ['a picture of the school', '/static/images/poster.png', 200],
  ['no picture from elsewhere', 'http://example.com/static/images/poster.png', 404],
  ['no picture from elsewhere by way of our path', `${address}//example.com/static/poster.png`, 404],
  ['nothing else of ours', `${address}/static/../demo/outbox`, 404],
  ['no address at all', '', 404],
])('the relay hands on %s', async (_, url, status) => {
  // The address goes into the query as it stands. There the dots of the path aren't resolved by
  // fetch, so the relay really gets them and has to turn them down itself.
  expect((await fetch(`${address}/api-pro/common/convertToStream?url=${url}`)).status).toBe(status)
})

describe('a code opens', () => {
  const COURSE = 'packages/course/views/courseInfo/courseInfo'

  it.each([
    ['the course, and names who shares it', { id: 140103, path: COURSE }, (userId: number) => `/mobile/${COURSE}?id=140103&spread=${userId}&orgDeptId=1184`],
    ['a live room', { liveNo: '14010603', path: 'views/homes/home/home' }, () => '/watch/14010603'],
  ])('%s', async (_, asked, expected) => {
    const { access_token: token, user_id: userId } = await logIn('learner')
    const { code } = (await ask('GET /api-shop/front/misc/getQrcode', asked, { token })).body.data
    // The expected code is drawn anew and compared from the end, without its opening tag name. So
    // the served picture may have more at its start, but the drawing itself must be the same to
    // the last character.
    const drawing = encodeQR(address + expected(userId), 'svg').replace('<svg', '')
    // The code is a data address: what follows the comma is the picture in base64.
    expect(atob(code.split(',')[1]).endsWith(drawing)).toBe(true)
  })
})

it('a live room names who has entered, whatever they are called', async () => {
  // The name is encoded for the address, and the server decodes it again. In the page its special
  // characters must stand as entities, by their codes 38, 60 and 62, or the name would become
  // markup.
  const page = await (await fetch(`${address}/api/view/index?roomid=7&viewername=${encodeURIComponent('A&B<script>')}`)).text()
  expect(page).toContain('A&#38;B&#60;script&#62; 已进入直播间')
})
