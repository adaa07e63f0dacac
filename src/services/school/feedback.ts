import { change, endpoint, type Params } from '@/calls'
import { sendOnce } from '@/page'

export interface FeedbackType {
  dictLabel: string
  dictValue: string
}

export const selectIdeaTypeList = endpoint<FeedbackType[]>('GET', '/api-pro/common/selectIdeaTypeList')

const postFeedback = change('POST', '/api-pro/school/member/feedback', { isPrivate: true, wordless: '提交失败' })

/** What the member tells the school about the app. They can't read it again anywhere. */
export const sendFeedback = (told: Params): Promise<void> => sendOnce(['feedback'], { send: () => postFeedback(told), content: told, maybe: '反馈可能已提交' })
