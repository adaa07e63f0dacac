/*
 * Declares the calls for the school's teachers and for the courses and live lessons of a teacher.
 * Both course calls share the reading rules of other courses.
 */
import { endpoint } from '@/calls'
import { courseReads as reads, type Course } from './courses'
import type { Teacher } from './teachers'

export interface TeacherCourse extends Course {
  /** How long it is, in seconds. */
  totalTimes?: number
}

export const getTeacherList = endpoint<Teacher[]>('GET', '/api-pro/school/teacher/list', { reads: { majorList: 'list' } })
/**
 * May answer null, which callers have to handle.
 */
export const getTeacher = endpoint<Teacher | null>('GET', '/api-pro/school/teacher/info', { reads: { majorList: 'list' } })
export const getTeacherLives = endpoint<Course[]>('GET', '/api-pro/school/teacher/liveList', { reads })
export const getTeacherCourses = endpoint<TeacherCourse[]>('GET', '/api-pro/school/teacher/courseList', { reads })
