import { change } from '@/calls/change'
import { endpoint } from '@/calls/request'

export interface FeedbackType {
  dictLabel: string
  dictValue: string
}

export const selectIdeaTypeList = endpoint<FeedbackType[]>('GET', '/api-pro/common/selectIdeaTypeList')
/** What the member tells the school about the app. */
export const sendFeedback = change('POST', '/api-pro/school/member/feedback', { repeats: true, isPrivate: true })
