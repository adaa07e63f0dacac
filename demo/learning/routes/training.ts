/*
 * Lists the exams of the yearly training and issues certificates, either for one passed exam or
 * for a year's finished courses. A signed-in member gets the address of a picture, which carries a
 * key for the member and what the certificate is about. Opening it needs no login: the key leads
 * back to the member, the exam or courses are looked up anew, and the SVG is drawn on the spot.
 * The details of the hours can likewise be read by a link with a key of another kind.
 */
import { needMember } from '../../account/access'
import type { Member } from '../../account/members'
import { drawn } from '../../drawing'
import { escapeHtml, number, same, text } from '../../fields'
import { findSchool } from '../../school/catalogue'
import { ok, page, Refusal, Reply, type Call, type Routes } from '../../topic'
import { certificateKey, certificatesOf, holderOf, memberByKey, pictureKey, sumOfHours, trained, trainingExams } from '../training'

/** The least and the most hours of each range that exams can be filtered by; the first is for all. */
const ranges = [
  [-1, Infinity],
  [-1, 5],
  [5, 10],
  [10, 15],
  [15, 20],
  [20, Infinity],
] as const

/**
 * Throws if the member's school is not in the catalogue.
 */
const schoolName = ({ orgDeptId }: Member): string => findSchool(orgDeptId)!.fullName

/** Its name tells what it is of: a year with a kind of courses, or an exam. */
const pictureOf = (member: Member, ...about: unknown[]): string => `/static/certificates/${[pictureKey(member), ...about.map(text)].join('-')}.svg`

/**
 * The holder's name comes first, then the lines, each 46 below the one before: 270, 316, 362. All
 * texts are escaped, since a "<" or "&" in a name would break the markup.
 */
function draw(member: Member, title: string, lines: string[]) {
  const rows = [`${holderOf(member).name}：`, ...lines].map((line, index) => `<text x="90" y="${270 + index * 46}">${escapeHtml(line)}</text>`)
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="640" viewBox="0 0 900 640" font-family="sans-serif">
<path fill="#fffdf6" d="M0 0h900v640H0z"/><path fill="none" stroke="#b98a2f" stroke-width="6" d="M24 24h852v592H24z"/><path fill="none" stroke="#e2c88e" stroke-width="2" d="M38 38h824v564H38z"/>
<text x="450" y="150" font-size="52" font-weight="700" text-anchor="middle" fill="#8a5a10">${escapeHtml(title)}</text>
<g font-size="26" fill="#333">${rows.join('')}</g><text x="810" y="560" font-size="26" text-anchor="end" fill="#333">${escapeHtml(schoolName(member))}</text></svg>`
  // Nobody on the way may keep it.
  return new Reply(200, picture, { ...drawn('').headers, 'cache-control': 'no-store' })
}

/** With the key of a link: what it proves, and of whom. */
function provedTo(call: Call) {
  // What arrives as memberId is a key made for such links, not the user id. The keys of pictures
  // are of another kind.
  const member = memberByKey(call, certificateKey, call.data.memberId)
  if (!member) throw new Refusal(404, '没有找到这份学习证明')
  const { name, cardNumber } = holderOf(member)
  const rows = trained(member, call.data)
  return {
    schoolName: schoolName(member),
    memberHoursProveList: rows.map(({ courseName, classHours, year }) => ({ courseName, classHours, year, realName: name, cardId: cardNumber })),
  }
}

/** Yearly training: exams, and certificates of the hours. */
export const routes: Routes = {
  'GET /api-pro/school/technical/getMyTechnicalExam': (call) => {
    const { year, houseRange, courseName, status } = call.data
    // An unknown range falls back to the first one. The lower bound is exclusive and the upper
    // inclusive, so 5 hours belong to range 1 and not to range 2; -1 as the least lets exams of 0
    // hours through.
    const [least, most] = ranges[number(houseRange)] ?? ranges[0]
    const rows = trainingExams(needMember(call))
      .filter((exam) => !text(year) || same(exam.year, year))
      .filter(({ classHours }) => classHours > least && classHours <= most)
      .filter((exam) => exam.courseName.includes(text(courseName)))
      .filter((exam) => !text(status) || same(exam.status, status))
    return page(call, rows)
  },

  'GET /api-pro/school/technical/getCertification/:id': (call) => {
    const member = needMember(call)
    // Only the member's own exams are searched, so the id of somebody else's certificate is
    // answered like one that does not exist.
    if (!trainingExams(member).some(({ proveId }) => same(proveId, call.params.id))) throw new Refusal(404, '证书不存在')
    return ok(pictureOf(member, 'exam', call.params.id))
  },

  'GET /api-pro/school/technical/selectYearCertificationList': (call) => ok(certificatesOf(needMember(call))),

  'GET /api-pro/school/technical/generateYearCertification': (call) => {
    const member = needMember(call)
    const { year, courseType } = call.data
    // The drawing route asks for the same two things, a year and a finished course; an address
    // given out here would otherwise lead nowhere.
    if (!number(year) || !trained(member, call.data).length) throw new Refusal(500, '该年度还没有学完的课程')
    return ok(pictureOf(member, year, courseType))
  },

  'GET /api-pro/school/technical/selectYearCertificationDetails': (call) =>
    ok(text(call.data.memberId) ? provedTo(call) : trained(needMember(call), call.data)),

  'GET /static/certificates/:name': (call) => {
    // A name like "key-exam-12.svg" means exam certificate 12, and "key-2024-2.svg" the year 2024
    // with courses of kind 2. This relies on keys without a hyphen.
    const [key, about, id] = call.params.name!.replace('.svg', '').split('-')
    const member = memberByKey(call, pictureKey, key)
    if (!member) throw new Refusal(404, '没有找到相关数据', 404)
    // Looked up among the exams of the key's member, so a changed id cannot reach another member's
    // exam.
    const exam = about === 'exam' && trainingExams(member).find(({ proveId }) => same(proveId, id))
    if (exam) return draw(member, '考试合格证书', ['已通过以下课程的考试，成绩合格：', exam.courseName, `${exam.classHours}学时`])
    // Here the third part is the kind of course, not the id of an exam.
    const rows = trained(member, { year: about, courseType: id })
    if (!number(about) || !rows.length) throw new Refusal(404, '没有找到相关数据', 404)
    return draw(member, `${number(about)}年学时证书`, [
      `本年度已学完${rows.length}门课程，共${sumOfHours(rows)}学时。`,
      ...rows.map(({ courseName }) => courseName),
    ])
  },
}
