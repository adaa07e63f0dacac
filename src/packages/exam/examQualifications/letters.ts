import { groupBy } from '@/utils/group-by'

/** The first character by pinyin of each letter from B on; no sound begins with I, U or V. */
const firsts = Object.entries({
  B: '八',
  C: '嚓',
  D: '咑',
  E: '妸',
  F: '发',
  G: '旮',
  H: '哈',
  J: '丌',
  K: '咔',
  L: '垃',
  M: '妈',
  N: '拏',
  O: '喔',
  P: '妑',
  Q: '七',
  R: '呥',
  S: '仨',
  T: '他',
  W: '屲',
  X: '夕',
  Y: '丫',
  Z: '帀',
})
const { compare } = new Intl.Collator('zh-CN-u-co-pinyin')

/** Under which letter a text stands in a list from A to Z; anything but a Chinese character stands for itself. */
export function letterOf(text: string): string {
  const first = Array.from(text.trim())[0] ?? ''
  if (!/\p{Script=Han}/u.test(first)) return first.toUpperCase()
  return firsts.findLast(([, start]) => compare(first, start) >= 0)?.[0] ?? 'A'
}

export const byLetter = <Item extends { contentName: string }>(items: Item[]): { name: string; childList: Item[] }[] =>
  groupBy(items, ({ contentName }) => letterOf(contentName)).sort((one, other) => (one.name < other.name ? -1 : 1))
