/*
 * Heads for two lists of classes; both lead to the courses page, told apart by `type`.
 */
import type { Head } from './heads'

export const classHeads = {
  packages: { title: '组合班级', more: '更多课程', to: '/packages/home/pages/courses/courses?type=5' },
  basics: { title: '基础班级', more: '更多课程', to: '/packages/home/pages/courses/courses?type=1' },
} satisfies Record<string, Head>
