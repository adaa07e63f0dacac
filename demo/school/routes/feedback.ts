/*
 * Lists the kinds of feedback and takes in what a member writes. A message is checked for its
 * sender, length and pictures, compared with the member's unanswered ones to catch a repeat, and
 * only then put in front of the list that feedbackOf keeps.
 */
import { isDeepStrictEqual } from 'node:util'
import { needMember } from '../../account/access'
import { feedbackTypes } from '../../data/feedback'
import { dateTimeText } from '../../dates'
import { list, number, same, text } from '../../fields'
import { ownPicture } from '../../pictures'
import { ok, Refusal, type Routes } from '../../topic'
import { feedbackOf } from '../feedback'

/**
 * The refusal text below spells out this number too.
 */
const MOST_PICTURES = 3

export const routes: Routes = {
  'GET /api-pro/common/selectIdeaTypeList': () => ok(feedbackTypes.map((dictLabel, index) => ({ dictLabel, dictValue: String(index + 1) }))),

  // The shorter form names its text otherwise, and has no types.
  'POST /api-pro/school/member/feedback': (call) => {
    const { memberId, fbType, fbPics, fbTitle, fbContent, contactInfo } = call.data
    const member = needMember(call)
    if (!same(memberId, member.userId)) throw new Refusal(403, '没有相关权限')
    const content = text(fbTitle ?? fbContent)
    if (!content || content.length > 1000) throw new Refusal(400, '请输入1-1000个字')
    const pictures = list(fbPics).map(ownPicture)
    if (pictures.length > MOST_PICTURES || pictures.includes(undefined)) throw new Refusal(400, '最多上传3张图片')
    // Types are numbered from 1, as in the list above; an unknown number leaves the type empty.
    const told = { type: feedbackTypes[number(fbType) - 1] ?? '', content, contact: text(contactInfo), pictures: pictures as string[] }
    const own = feedbackOf(member)
    // Its answer was lost, and it comes again.
    if (own.some((known) => !known.answer && isDeepStrictEqual({ ...known, ...told }, known))) return ok()
    // Counting up from the length continues the numbering only while entries are never removed.
    own.unshift({ id: own.length + 1, ...told, time: dateTimeText(new Date()) })
    return ok()
  },
}
