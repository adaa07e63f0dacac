/*
 * Checks how `stagesWith()` shares out a package's courses among its stages, with a last stage for
 * those that none names.
 */
import { expect, test } from 'vitest'
import type { MealSort, PackageMember } from '@/services/course/course-info'
import { stagesWith } from './owned-package'

const course = (courseId: number, relCourseId?: number): PackageMember => ({ courseId, relCourseId, courseName: '' })
/**
 * The last two are gifts, found by their `relCourseId`: course 5 goes where 30 is named, and the
 * second course 2 only where 7 is.
 */
const courses = [course(2), course(12), course(30), course(2, 7), course(5, 30)]
const stage = (name: string, sort: number, courseIds: string): MealSort => ({ name, sort, courseIds, rsId: name })

test.each<[string, MealSort[], object]>([
  ['none', [], {}],
  ['by their order, ids compared whole', [stage('b', 2, '2'), stage('a', 1, '12,30')], { a: [12, 30, '5'], b: [2], 其他阶段: ['2'] }],
  ['ids as people write them, one of them twice', [stage('a', 1, '002, 7,2'), stage('b', 1, '12,30')], { a: [2, '2'], b: [12, 30, '5'] }],
  ['one without a course', [stage('a', 1, ''), stage('b', 2, '2,7,12,30')], { a: [], b: [2, 12, 30, '2', '5'] }],
])('the stages of a package: %s', (_, mealSortList, expected) => {
  // Gifts are written as texts.
  const shown = stagesWith(courses, { mealSortList }).map(({ name, courses }) => [
    name,
    courses.map(({ courseId, relCourseId }) => (relCourseId ? String(courseId) : courseId)),
  ])
  // Entries keep the order in which the names are written, so the order of the stages is compared
  // too.
  expect(shown).toEqual(Object.entries(expected))
})
