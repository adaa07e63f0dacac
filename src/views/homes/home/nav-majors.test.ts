/*
 * Checks the order, the limit and the filtering of the major tabs by comparing their values alone.
 * Each row changes only what matters to it; the rest comes from a guest at a school with one
 * category of eleven majors.
 */
import { expect, test } from 'vitest'
import type { FavorMajor, MajorCategory, ZkSpecialty } from '@/store/records'
import { navMajors, type LearnerContext } from './nav-majors'

const major = (value: number): FavorMajor => ({ value, label: `专业${value}` })
/**
 * The province goes in as the third part of `ancestors`, which is what the province cases vary.
 */
const specialty = (value: number, province: number): ZkSpecialty => ({
  value, label: `自考${value}`, majorId: value, majorName: `自考${value}`, specialtyId: value + 9000, ancestors: `0,1,${province},5`,
})
const category = (code: string, ...values: number[]): MajorCategory => ({ code, value: code, label: code, children: values.map(major) })
/**
 * One more than the ten tabs, so that the cut shows.
 */
const eleven = category('1', 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11)

const tabs = (context: Partial<LearnerContext>): (number | string)[] =>
  navMajors({
    favorMajors: [], majorDicts: [eleven], curMajor: {}, ...context,
  }).map(({ value }) => value)

// Values are listed in tab order. With 11 as the current major, nine places are left for the
// school's majors, so 10 drops out.
test.each<[string, Partial<LearnerContext>, number[]]>([
  ['a guest: the school’s first ten', {}, [1, 2, 3, 4, 5, 6, 7, 8, 9, 10]],
  ['the current major first, also from beyond the tenth', { curMajor: major(11) }, [11, 1, 2, 3, 4, 5, 6, 7, 8, 9]],
  ['intentions before the others, each once', { favorMajors: [major(4), major(2)], curMajor: major(2) }, [2, 4, 1, 3, 5, 6, 7, 8, 9, 10]],
  [
    'specialties of the learner’s province only',
    { majorDicts: [category('1', 1)], favorMajors: [specialty(60, 44), specialty(50, 43), specialty(61, 44)], province: 44 },
    [60, 61, 1],
  ],
  [
    'the current specialty, though it is no intention',
    { majorDicts: [category('1', 1)], favorMajors: [specialty(60, 44)], curMajor: specialty(50, 43), province: 43 },
    [50, 1],
  ],
  ['nothing but self-study: to be chosen', { majorDicts: [category('zk', 9050)] }, []],
  ['a school without majors', { majorDicts: [] }, []],
])('major tabs: %s', (_, context, values) => expect(tabs(context)).toEqual(values))
