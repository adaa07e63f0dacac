/*
 * Offers packages of files, which are courses of type 7, and hands out the files themselves. The
 * lists go through packagesAsked, which keeps to the school and major of the call, and packageRow,
 * which adds up a package's files. Links come with getMaterialFiles, and the download route checks
 * the viewer again for itself. Download counts are kept by file id.
 */
import { findMember, needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { courses, type Course } from '../../data/courses'
import { number, same, text } from '../../fields'
import { findMajor, majorsOf, schoolOf } from '../../school/catalogue'
import { ok, Refusal, Reply, type Call, type Routes } from '../../topic'
import { courseRow, findCourse } from '../courses'
import { contentOf, fileDownloads, heldFiles } from '../held-files'
import { owns, viewerRefusal } from '../lessons'

const isMaterial = ({ courseType }: Course): boolean => courseType === 7

/** A type's id is its place here, from 1 on. */
const types = [...new Set(courses.filter(isMaterial).map(({ className }) => className))]

/** Of the exam, and perhaps of one subject alone. */
function packagesAsked(call: Call): Course[] {
  const { majorId, subjectId } = call.data
  // findMajor knows nothing of the school, so its result has to be found among the school's own
  // majors as well. The comparison is by object, not by id.
  const major = majorsOf(schoolOf(call)).find((own) => own === findMajor(majorId))
  return courses.filter((course) => isMaterial(course) && course.major === major && (!text(subjectId) || same(course.subject?.subjectId, subjectId)))
}

const sumOf = (amounts: number[]): number => amounts.reduce((sum, amount) => sum + amount, 0)

function packageRow(call: Call, course: Course, member?: Member) {
  const { courseId, goodsId, courseName, salePrice, primaryPrice, isFreeGet, freeGetStatus } = courseRow(course, member)
  // Asked for without links, because a row needs just the sizes and the download counts.
  const files = heldFiles(call, course, false)
  return {
    courseId,
    goodsId,
    salePrice,
    primaryPrice,
    isFreeGet,
    freeGetStatus,
    goodsName: courseName,
    size: sumOf(files.map(({ kilobytes }) => kilobytes)),
    sizeUnit: 'KB',
    down: sumOf(files.map(({ downloads }) => downloads)),
    userId: member && owns(member, course) ? member.userId : '',
  }
}

/** Packages of files, by type. */
export const routes: Routes = {
  'GET /api-pro/school/course/material/getTypes': (call) => {
    const offered = packagesAsked(call)
    // Ids are given before the filter, so a type keeps its id whatever else is on offer: if the
    // first type has no package here, the list starts with typeId 2.
    return ok(types.map((title, index) => ({ typeId: index + 1, title })).filter(({ title }) => offered.some(({ className }) => className === title)))
  },

  'GET /api-pro/school/course/material/getMaterialsByTypeId': (call) => {
    const member = findMember(call)
    // Turns the id back into a place: typeId 1 reads types[0].
    const title = types[number(call.data.typeId) - 1]
    return ok(
      packagesAsked(call)
        .filter(({ className }) => className === title)
        .map((course) => packageRow(call, course, member)),
    )
  },

  'GET /api-pro/school/member/material/getMyMaterials': (call) => {
    const member = needMember(call)
    const { courseId } = call.data
    // Without a courseId this lists every package of the major that the member owns; with one,
    // that package or nothing.
    const own = packagesAsked(call).filter((course) => owns(member, course) && (!text(courseId) || same(course.courseId, courseId)))
    return ok(own.map((course) => packageRow(call, course, member)))
  },

  // Only who owns the package is told where they lie.
  'GET /api-pro/school/course/material/getMaterialFiles': (call) => {
    const course = findCourse(number(call.data.courseId))
    if (!course || !isMaterial(course)) throw new Refusal(500, '资料不存在')
    // Anybody may ask for the list, also a guest. Ownership decides here whether the links are
    // filled in.
    const files = heldFiles(call, course, owns(findMember(call), course))
    return ok(
      files.map(({ id, name, link, kilobytes: size, downloads }) => ({
        materialId: id,
        materialName: name,
        size,
        sizeUnit: 'KB',
        downnum: downloads,
        helpFile: link && JSON.stringify([{ link, size }]),
      })),
    )
  },

  // Also the handouts of courses. To know where one lies is not enough.
  'GET /static/handouts/:courseId/:name': (call) => {
    const course = findCourse(number(call.params.courseId))
    // The content is held as a data URL: from "data:text/plain;base64,QUJD" come the type
    // text/plain and the content QUJD. An unknown course, an unknown name or any other form leaves
    // both undefined, which ends in the 404 below.
    const [, type, content] = /^data:(.+);base64,(.+)/.exec((course && contentOf(course, call.params.name!)) ?? '') ?? []
    if (!course || !content) throw new Refusal(404, '没有找到相关数据', 404)
    // Asked about the course without a lesson, since a handout belongs to the whole course.
    const refusal = viewerRefusal(call, { course })
    if (refusal) throw new Refusal(403, refusal, 403)
    return new Reply(200, Buffer.from(content, 'base64'), { 'content-type': type! })
  },

  // The files of lectures are counted too.
  'GET /api-pro/school/course/material/updateDownNum': (call) => {
    const id = number(call.data.materialId)
    // A file's id is that of its course with one more digit: 12345 belongs to course 1234. So a
    // course has room for ten files at the most.
    const course = findCourse(Math.floor(id / 10))
    if (!course || !owns(needMember(call), course)) throw new Refusal(500, '资料不存在')
    // A file that has no entry yet starts from 0, so its first download makes 1.
    fileDownloads(call).set(id, (fileDownloads(call).get(id) ?? 0) + 1)
    return ok()
  },
}
