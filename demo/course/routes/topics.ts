/*
 * Puts together what a school offers for a whole major: a topic with courses to try, and the
 * tutoring plans under it. Nothing is stored, as the ids are worked out from the major's id and
 * the places in the lists. The plan route therefore finds its major by working out the topic ids
 * again and comparing.
 */
import type { Major, Subject } from '../../data/majors'
import { plans, topicMajors, type Plan } from '../../data/topics'
import { same } from '../../fields'
import { findMajor, majorsOf, schoolOf } from '../../school/catalogue'
import { ok, type Call, type Routes } from '../../topic'
import { courseRow, coursesOf } from '../courses'

/** How many courses a topic offers to try. */
const AUDITIONS = 8

/** A major has one topic at the most. */
const topicIdOf = (major: Major): number => major.majorId * 10 + 1

const majorsWithTopic = (call: Call): Major[] => majorsOf(schoolOf(call)).filter(({ majorId }) => topicMajors.includes(majorId))

function auditionsOf(major: Major) {
  const classes = coursesOf([major]).filter(({ courseType }) => courseType === 1)
  // Called through an arrow function because map would otherwise pass the index as courseRow's
  // second argument, where the member goes.
  return classes.slice(0, AUDITIONS).map((course) => courseRow(course))
}

/** The courses of a plan for one subject, the recommended one first. */
function subjectRecord(plan: Plan, major: Major, { subjectId, subjectName }: Subject) {
  const courses = coursesOf([major]).filter(({ subject }) => subject?.subjectId === subjectId)
  // Going through the plan's class names first gives the plan's order, not that of the course
  // list.
  const productList = plan.classNames.flatMap((name) => courses.filter(({ className }) => className === name)).map((course) => courseRow(course))
  // The price is that of the recommended course. Every subject of the major needs at least one
  // course of the plan's classes, or reading the price throws.
  return { name: subjectName, price: productList[0]!.salePrice, productList }
}

function planRecord(plan: Plan, mtcId: number, major: Major) {
  const subjects = major.subjects.map((subject) => subjectRecord(plan, major, subject))
  // Announced subjects get an empty list, so that they have the same shape as the others.
  const announced = (plan.announced ?? []).map((subject) => ({ ...subject, productList: [] }))
  // Each level adds a digit: major 1101 has topic 11011, its first plan 110111, and the first
  // subject in that 1101111. An eleventh subject would get 1101121, the id of the first one in the
  // second plan.
  return {
    mtcId,
    className: plan.name,
    classCourseList: [...subjects, ...announced].map((subject, index) => ({ tccId: mtcId * 10 + index + 1, ...subject })),
    applicablePopulation: plan.suits,
    classInfoList: plan.phases.map(([phaseName, ...classes]) => ({
      phaseName,
      classInfoList: classes.map((className) => ({ className })),
    })),
    courseGuarantee: plan.validity,
    classFeature: plan.gifts.join('\n'),
    courseFeature: plan.promises.join('\n'),
  }
}

/** What the school has put together for a whole major: courses to try, and tutoring plans. */
export const routes: Routes = {
  'GET /api-pro/school/course/topic/list': (call) => {
    // An unknown major is undefined and equals none of the school's, so the list is empty.
    const majors = majorsWithTopic(call).filter((major) => major === findMajor(call.data.majorId))
    return ok(majors.map((major) => ({ topicId: topicIdOf(major), productList: auditionsOf(major) })))
  },

  'GET /api-pro/school/course/topic/class/list': (call) => {
    const major = majorsWithTopic(call).find((major) => same(topicIdOf(major), call.data.topicId))
    return ok(major ? plans.map((plan, index) => planRecord(plan, topicIdOf(major) * 10 + index + 1, major)) : [])
  },
}
