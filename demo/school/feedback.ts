import { members, rememberOfMember, type Member } from '../account/members'
import { feedbackTypes } from '../data/feedback'
import { dateTimeText, daysFromNow } from '../dates'
import type { Call } from '../topic'

export interface Answer {
  text: string
  time: string
  /** Its name, and its address. */
  file?: [name: string, link: string]
}

export interface Feedback {
  /** Among those of its member. */
  id: number
  type: string
  content: string
  contact: string
  pictures: string[]
  time: string
  answer?: Answer
}

/** What a member has written to the school, the newest first. */
export const feedbackOf = rememberOfMember('feedback', ({ feedback = [] }) =>
  feedback.map(({ ago, type, content, reply, file }, index): Feedback => ({
    id: feedback.length - index,
    type: feedbackTypes[type]!,
    content,
    contact: '',
    pictures: [],
    time: dateTimeText(daysFromNow(-ago, '21:08')),
    answer: { text: reply, time: dateTimeText(daysFromNow(1 - ago, '09:20')), file: file && [file[0], `/static/documents/${file[1]}`] },
  })),
)

/** What still waits for an answer. */
export const openFeedback = (call: Call): { member: Member; feedback: Feedback }[] =>
  [...members(call).values()].flatMap((member) =>
    feedbackOf(member)
      .filter(({ answer }) => !answer)
      .map((feedback) => ({ member, feedback })),
  )
