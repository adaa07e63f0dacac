import { endpoint } from '@/calls'
import type { Id } from '@/utils/ids'

/** What a learner has answered in a subject. */
export interface PracticeStats {
  /** Per cent, as is the score. */
  accuracy: number
  answerNum: number
  avgScore: number
  paperNum: number
}

/** A tile of the tab, in the school's order; "1" stands for the chapter practice. The menu holds a list for each subject. */
export interface ExamMenuEntry {
  dictValue: string
}

/** A survey that the learner hasn't answered yet. */
export interface SurveyCatalogue {
  id: Id
  surveyName: string
  channelsName: string
  /** Its pages, as JSON. */
  styles: string
}

/** The question-bank menu of a major. */
export const examMenu = endpoint<Record<string, unknown>>('GET', '/api-pro/exam/config/menu', { noCheckAuth: true })

export const getQuestionData = endpoint<PracticeStats>('GET', '/api-pro/exam/user/getQuestionData')

/** How many knowledge points a subject has. */
export const getExamKnowCount = endpoint<number>('GET', '/api-pro/exam/know/knowCount/:majorId')

/** Nothing when no survey waits. */
export const surveyCatalogue = endpoint<SurveyCatalogue | null>('GET', '/api-pro/school/member/surveyCatalogue')

/** Where the page that asks the survey's questions finds them. */
export const SURVEY = 'investigationData'
