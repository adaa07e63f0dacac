/*
 * Builds the shop's shelves, with the former papers sorted by the same exam categories that
 * `paperShelf` turns into ids.
 */
import { categories, type Category } from './majors'

/** By what the shop's products are sorted. */
export interface Shelf {
  id: number
  name: string
  /** Each with the figure that stands for it. */
  below: { id: number; name: string; picture: string }[]
}

/**
 * Numbers what is below from 1 behind the shelf's own id, so 103 holds 1031 and 1032. More than
 * nine would run into the next shelf's ids.
 */
const shelf = (id: number, name: string, ...below: [name: string, picture: string][]): Shelf => ({
  id, name, below: below.map(([name, picture], index) => ({ id: id * 10 + index + 1, name, picture })),
})

const PAPERS = 101

/**
 * Agrees with `shelves` because both count the places in `categories`: the first is 1011. The
 * category must be the very object from that list, since `indexOf` compares identity.
 */
export const paperShelf = (category: Category): number => PAPERS * 10 + categories.indexOf(category) + 1

/**
 * Each category lends its label up to the first & and the cover of its first major, so it needs at
 * least one major.
 */
export const shelves: Shelf[] = [
  shelf(PAPERS, '历年真题', ...categories.map(({ label, majors }): [string, string] => [label.split('&')[0]!, majors[0]!.cover])),
  shelf(102, '随身速记'),
  shelf(103, '习题冲刺', ['案例题集', 'safety'], ['考前押题', 'target']),
  shelf(104, '备考文具', ['笔记本册', 'notebook'], ['书写工具', 'pencil'], ['计时用品', 'timer']),
  shelf(105, '精讲教材', ['建造师教材', 'construction'], ['教师教材', 'teaching']),
  shelf(106, '新书预售'),
]
