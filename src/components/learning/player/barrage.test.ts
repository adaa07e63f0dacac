import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import type { BarrageItem } from '@/runtime/video/barrage-line'
import { useBarrage } from './barrage'

const comment = (pt: number): BarrageItem => ({ content: `${pt}`, fc: '0xffffff', pt })

let second = 0
let sent: BarrageItem[]
const shown = reactive<string[]>([])

function begin() {
  vi.useFakeTimers()
  sent = []
  shown.length = 0
  const overlay = { add: ({ content }: BarrageItem) => shown.push(content), clean: () => (shown.length = 0) }
  const barrage = useBarrage({
    view: () => ({ associationWithTimeDidChange: () => undefined, sendBarrageWithBarrage: (item) => sent.push(item) }),
    overlay: () => (barrage.barrageOpen ? overlay : null),
    second: () => second,
    after: (ms, job) => setTimeout(job, ms),
  })
  barrage.barrageOpen = true
  return barrage
}

let barrage: ReturnType<typeof begin>
beforeEach(() => void (barrage = begin()))

function reach(at: number): void {
  second = at
  barrage.postBarrageTime()
}

test('comments come at their seconds, and those that nobody wanted to see are gone', () => {
  barrage.onBarrageList([0, 10_000, 10_500, 20_000, 30_000].map(comment))
  reach(9)
  expect(shown).toEqual(['0', '10000'])
  reach(10)
  expect(shown).toEqual(['0', '10000', '10500'])
  barrage.barrageOpen = false
  reach(20)
  barrage.barrageOpen = true
  reach(28)
  expect(shown).toEqual(['0', '10000', '10500'])
  reach(29)
  expect(shown).toEqual(['0', '10000', '10500', '30000'])
})

function write(text: string): void {
  barrage.handleToggleFixedFooter()
  barrage.text = text
  barrage.handleBarrageSend()
}

test('a comment goes out with its second and colour, and then none for five seconds', () => {
  second = 83
  barrage.activeColorIndex = 2
  write('重点')
  expect(sent).toEqual([{ content: '重点', fc: '0xe6151e', pt: 83_000 }])
  barrage.onSendBarrageSuccess()
  expect([shown, barrage.text]).toEqual([['重点'], ''])
  vi.advanceTimersByTime(4900)
  barrage.handleToggleFixedFooter()
  expect(barrage.showFixedFooter).toBe(false)
  vi.advanceTimersByTime(200)
  barrage.handleToggleFixedFooter()
  expect(barrage.showFixedFooter).toBe(true)
})

test('a comment that was refused can be sent again at once', () => {
  write('重点')
  barrage.onSendBarrageError()
  expect(barrage.text).toBe('重点')
  barrage.handleToggleFixedFooter()
  barrage.handleBarrageSend()
  expect(sent).toHaveLength(2)
})

test('a late answer leaves the next comment, half written, as it is, which then waits for its turn', () => {
  write('重点')
  barrage.handleToggleFixedFooter()
  barrage.text = '还有'
  barrage.onSendBarrageSuccess()
  expect([shown, barrage.text]).toEqual([['重点'], '还有'])
  barrage.handleBarrageSend()
  expect(sent).toHaveLength(1)
  vi.advanceTimersByTime(5000)
  barrage.handleBarrageSend()
  expect(sent).toHaveLength(2)
})
