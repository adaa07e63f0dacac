import { change, endpoint, type Reads } from '@/calls'

/** What a learner says of a course. */
export interface CourseComment {
  name: string
  createTime: string
  /** Whole stars, 1 to 5. */
  grade: number
  content: string
}

interface MyComments {
  averageGrade?: number | string
  myComments: CourseComment[]
}

const comment: Reads<CourseComment> = { grade: 'number' }

export const getCourseComment = endpoint<CourseComment[]>('GET', '/api-pro/school/course/courseComment/list', { reads: comment })
/** Null where nobody has said anything yet. */
export const getMyComments = endpoint<MyComments | null>('GET', '/api-pro/school/member/courseComment/getMyComments', {
  reads: { myComments: [comment] },
})
export const addComment = change('PUT', '/api-pro/school/member/courseComment/add')
