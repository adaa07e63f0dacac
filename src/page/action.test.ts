/*
 * Drives useAction with jobs that end, or fail, when the test wants it, and checks what each tap's
 * promise gives, what `busy` says and which toast is left.
 */
import { expect, test, vi } from 'vitest'
import { DROPPED, refuse } from '@/calls'
import { messages } from '@/runtime'
import { useAction } from './action'

test('a burst of taps is one job; another row of a list can be dealt with meanwhile', async () => {
  const ends: (() => void)[] = []
  const job = vi.fn((_row: number) => new Promise<void>((resolve) => ends.push(resolve)))
  const remove = useAction(job, (row) => row)
  // The second tap on row 1 finds that row still running and gives false without calling the job;
  // row 2 is another subject.
  const taps = [remove(1), remove(1), remove(2)]
  expect(job.mock.calls).toEqual([[1], [2]])
  ends[0]!()
  expect(await Promise.all(taps.slice(0, 2))).toEqual([true, false])
  expect(remove.busy).toBe(true)
  ends[1]!()
  await taps[2]
  expect(remove.busy).toBe(false)
})

test.each([
  ['a service’s refusal', refuse('refused', '商品库存不足'), { text: '商品库存不足' }],
  ['a text of the app’s own', '请输入姓名', { text: '请输入姓名' }],
  ['a fault', new TypeError('broken'), { text: '出错了，请重试' }],
  ['what nobody is to hear', DROPPED, null],
])('%s ends the job, and is told unless it says nothing to the learner; the next tap tries again', async (_, reason, toast) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const order = useAction(() => Promise.reject(reason))
  // The toast is emptied before each tap, so what the second one shows comes from a new run.
  for (let tap = 0; tap < 2; tap++) {
    messages.toast = null
    expect(await order()).toBe(false)
    expect(messages).toMatchObject({ toast })
  }
})
