/*
 * Pins down which letter a text is filed under and how the groups are ordered. The expected
 * letters rest on the pinyin collation of the runtime's Intl data.
 */
import { expect, it } from 'vitest'
import { byLetter, letterOf } from './letters'

it.each([
  ['A', '安全工程 阿拉伯语 澳门'],
  ['B', '八年 编辑 博士'],
  ['C', '采矿工程 测绘工程 城乡规划'],
  ['E', '俄语 二年'],
  ['H', '汉语言文学 护理学'],
  ['J', '机械工程 建筑学'],
  ['L', '历史 旅游'],
  ['M', '满1年 美术'],
  ['O', '欧洲学'],
  ['S', '三年 水利'],
  ['T', '土木工程 通信'],
  ['W', '无 网络工程 卫生'],
  ['X', '戏剧 学前教育'],
  ['Y', '冶金工程 英语 音乐'],
  ['Z', '自动化 中专'],
])('%s: %s', (letter, words) => {
  expect(words.split(' ').map(letterOf)).toEqual(words.split(' ').map(() => letter))
})

it('puts answers under their letters, digits first, and keeps their order there', () => {
  const names = ['开放教育', 'it运维', '3年', '护理学', '安全工程', '汉语言文学']
  const groups = byLetter(names.map((contentName) => ({ contentName })))
  // 护理学 stays before 汉语言文学 because it came first, though pinyin would put it second; only the
  // groups are sorted, not their items.
  expect(groups.map(({ name, childList }) => [name, ...childList.map(({ contentName }) => contentName)])).toEqual([
    ['3', '3年'],
    ['A', '安全工程'],
    ['H', '护理学', '汉语言文学'],
    ['I', 'it运维'],
    ['K', '开放教育'],
  ])
})
