/*
 * Checks what a lecture offers at a given moment, and what its handouts and material links come
 * to. The first two tables set the clock around one lecture of 90 minutes and ask `buttonOf` for
 * the page's button and `lectureMark` for the text in a list. The other tests feed raw service
 * data to `handoutsOf` and `linkIn`.
 */
import { expect, test } from 'vitest'
import { schoolTime } from '@/utils/dates'
import { lectureMark, type LectureSale } from './lecture-sale'
import { BUTTON, buttonOf, handoutsOf } from './lectures'
import { linkIn } from './materials'

const DATE = '2027-03-06 09:00:00'
const OWNED = 2

/** So many minutes after it has begun. */
const at = (minutes: number): number => schoolTime(DATE).getTime() + minutes * 60_000

/**
 * Ends 90 minutes after `DATE`, so `at(80)` is still within it and `at(91)` is past it.
 */
const sale = (own: Partial<LectureSale> = {}): LectureSale => ({ type: 0, classdate: DATE, classhour: 1.5, signinType: 0, productList: [], ...own })

// Without a date the beginning is Infinity, so even `at(999)` comes before it. An unreadable date
// compares false both ways and falls through to `over`. Signing in needs a moment strictly after
// the beginning, hence `running` at `at(0)`; a `signinType` of 3 finds no entry in the list of
// buttons and gives `running` too.
test.each<[string, keyof typeof BUTTON, number, number, Partial<LectureSale>?]>([
  ['before it begins', 'book', 0, at(-1)],
  ['before it begins', 'early', OWNED, at(-1)],
  ['without a date', 'book', 0, at(999), { classdate: '' }],
  ['without a date', 'early', OWNED, at(999), { classdate: undefined }],
  ['with an unreadable one', 'over', 0, at(-1), { classdate: '下周六' }],
  ['in its very first moment', 'running', OWNED, at(0)],
  ['while it runs', 'running', 0, at(80)],
  ['while it runs', 'signIn', OWNED, at(80)],
  ['while it runs, signed in', 'leave', OWNED, at(80), { signinType: 1 }],
  ['while it runs, signed out', 'left', OWNED, at(80), { signinType: 2 }],
  ['while it runs, in an unknown state', 'running', OWNED, at(80), { signinType: 3 }],
  ['after it', 'over', OWNED, at(91)],
])('%s: %s', (_, button, useStatus, now, own) => {
  expect(buttonOf({ useStatus, courseFacesale: sale(own) }, now)).toBe(BUTTON[button])
})

test.each<[string, number, LectureSale | undefined, number?]>([
  ['立即预约', at(-1), sale()],
  ['已预约', at(-1), sale(), 1],
  ['正在进行', at(80), sale(), 1],
  ['已结束', at(91), sale()],
  ['立即预约', at(999), undefined],
])('a list says %s of a lecture', (mark, now, courseFacesale, freeGetStatus = 0) => {
  expect(lectureMark({ courseFacesale, freeGetStatus }, now)).toBe(mark)
})

test('a handout tells its size and downloads together, or neither, and lies at a plain address', () => {
  const handout = { materialId: 1, materialName: '讲义', downnum: 7 }
  // 1536 KB / 1024 gives 1.50MB. A size of 0 drops `downnum` as well, though it is 7.
  const productList = [{ ...handout, liveFileSize: '1536', videoUrl: 'http://files.example/a.pdf?sign=1' }, { ...handout, liveFileSize: 0 }]
  expect(handoutsOf({ courseFacesale: sale({ productList }) })).toEqual([
    { materialId: 1, name: '讲义', link: 'http://files.example/a.pdf', size: '1.50MB', downnum: 7 },
    { materialId: 1, name: '讲义', link: '' },
  ])
})

// Only the first entry counts, and its query is cut off. Whatever isn't a list with a link in
// front gives an empty string instead of throwing.
test.each([
  ['[{"link":"https://files.example/a.pdf?sign=1","size":3},{"link":"b"}]', 'https://files.example/a.pdf'],
  ['[]', ''],
  ['[null]', ''],
  ['[{"size":3}]', ''],
  ['{"link":"a"}', ''],
  ['a.pdf', ''],
  ['', ''],
  [null, ''],
])('%s tells of a file at “%s”', (helpFile, link) => {
  expect(linkIn(helpFile)).toBe(link)
})
