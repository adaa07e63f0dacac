/*
 * Answers two requests about the majors listed in topicMajors: sample courses for one major, and
 * tutoring plans with their subjects and prices. Topic ids are computed, not stored: the first
 * route gives one out, and the second recomputes it for each candidate major to find the one
 * meant. Both start from the majors of the call's school, so a topic outside them yields an empty
 * list.
 */
import { findMajor, majorsOf, schoolOf } from '../catalogue'
import { courseRow, coursesOf } from '../courses'
import { same } from '../fields'
import { ok, type Call, type Routes } from '../topic'
import type { Course } from '../data/courses'
import type { Major } from '../data/majors'
import { plans, topicMajors, type Plan } from '../data/topics'

/** A major has one topic, which goes by its id and one more digit. */
const topicIdOf = (major: Major): number => major.majorId * 10 + 1

const majorsWithTopic = (call: Call): Major[] => majorsOf(schoolOf(call)).filter(({ majorId }) => topicMajors.includes(majorId))

/** Single classes to try before one buys. */
const isAudition = ({ courseType, salePrice }: Course): boolean => courseType === 1 && salePrice > 0

/**
 * Ids nest by decimal places: major 1101 has topic 11011, its second plan is 110112, and a subject
 * whose id ends in 3 gets 11011203. Subjects of one major therefore need different last digits,
 * with 0 kept for the planned entry.
 */
function planRecord(plan: Plan, planId: number, major: Major) {
  const courses = coursesOf([major])
  const subjects = major.subjects.map(({ subjectId, subjectName }) => {
    const productList = courses
      .filter((course) => course.subject?.subjectId === subjectId && plan.classNames.includes(course.className))
      .map((course) => courseRow(course))
    // The cheapest match gives the subject its price. At least one course must match, since
    // Math.min of nothing is Infinity.
    return { tccId: planId * 100 + (subjectId % 10), name: subjectName, price: Math.min(...productList.map(({ salePrice }) => salePrice)), productList }
  })
  return {
    mtcId: planId,
    className: plan.name,
    classCourseList: plan.planned ? [...subjects, { tccId: planId * 100, ...plan.planned, productList: [] }] : subjects,
    applicablePopulation: plan.suits.join('\n'),
    classInfoList: plan.phases.map(([phaseName, ...classes]) => ({
      phaseName, classInfoList: classes.map((className) => ({ className })),
    })),
    courseGuarantee: plan.validity,
    classFeature: plan.gifts.join('\n'),
    courseFeature: plan.promises.join('\n'),
  }
}

/** What the school puts together for a whole major: courses to try and tutoring plans. */
export const routes: Routes = {
  'GET /api-pro/school/course/topic/list': (call) =>
    ok(
      majorsWithTopic(call)
        .filter((major) => major === findMajor(call.data.majorId))
        .map((major) => ({
          topicId: topicIdOf(major),
          productList: coursesOf([major]).filter(isAudition).slice(0, 8).map((course) => courseRow(course)),
        })),
    ),

  'GET /api-pro/school/course/topic/class/list': (call) => {
    const major = majorsWithTopic(call).find((major) => same(topicIdOf(major), call.data.topicId))
    // A plan's id follows from its place in the list, so reordering plans changes ids.
    return ok(major ? plans.map((plan, index) => planRecord(plan, topicIdOf(major) * 10 + index + 1, major)) : [])
  },
}
