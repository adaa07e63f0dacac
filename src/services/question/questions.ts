import type { Reads } from '@/calls'
import type { Id } from '@/utils/ids'

export const QUESTION_TYPE = {
  single: 1,
  multiple: 2,
  judgement: 3,
  blanks: 4,
  text: 5,
  /** A stem above questions of types 1 to 5. */
  group: 6,
  shared: 7,
  indefinite: 8,
} as const

export const QUESTION_TYPE_NAMES: Record<number, string> = {
  1: '单选题',
  2: '多选题',
  3: '判断题',
  4: '填空题',
  5: '简答题',
  6: '共用题干题',
  7: '共用答案题',
  8: '不定项选择题',
}

export const RESULT = {
  open: 0,
  right: 1,
  partly: 2,
  wrong: 3,
  /** Answered, and not judged yet. */
  answered: 4,
} as const

export interface QuestionOption {
  /** "A", "B" … */
  key: string
  /** HTML. */
  content: string
}

export interface QuestionInfo {
  id: Id
  /** One of `QUESTION_TYPE`. */
  questionType: number
  /** Its place in the paper, from 1 on. */
  number: number
  subjectId: Id
  /** HTML. */
  titleContent: string
  options: QuestionOption[]
  blankNum?: number
  /** Of a group. */
  questions: QuestionInfo[]
  /** Keys of options, a text for each blank, or the model answer. Empty where it isn't told yet; then the analysis is missing. */
  rightAnswer: string[]
  /** For each blank what else is right in it, such as a short form. */
  synonyms?: string[][]
  /** HTML. */
  analysis?: string
  /** The learner's own, written like `rightAnswer`; empty while the question is open. */
  answer: string[]
  /** One of `RESULT`. */
  result?: number
  score: number
  /** 1: a favourite. */
  isStar?: number
  /** How many have answered it, and the percentage of them who were right. */
  peopleNum?: number
  rightRate?: number
  /** Both 1 to 5. */
  difficult?: number
  importance?: number
  /** The difficulty in a smart assessment. */
  grade?: number
  knowledgeName?: string
  bookPage?: string
  /** Its video analysis. */
  materialId?: Id
}

export const questionReads: Reads<QuestionInfo> = {
  questionType: 'number',
  blankNum: 'number',
  result: 'number',
  isStar: 'number',
  peopleNum: 'number',
  importance: 'number',
  options: 'list',
  rightAnswer: 'texts',
  synonyms: 'list',
  answer: 'texts',
  get questions() {
    return [questionReads] as const
  },
}

/** A question as a component shows it. */
export interface QuestionState extends QuestionInfo {
  /** "exam": no solution shows. */
  examType?: string | number
  /** The solution is open, and taps answer nothing. */
  isMemory?: boolean
  /** To ask about it needs no membership. */
  isFreeToAsk?: boolean
}

/** What a question has around the place for its answer. */
export interface Framing {
  /** Plays the video that explains it. */
  play: (question: QuestionInfo) => unknown
  /** Its head, and the links below its analysis. Missing where a page shows the question and no more. */
  head?: {
    /** Its place, from 1 on, among so many. */
    number: number
    total: number
    star: (question: QuestionInfo) => void
    /** Opened from a package that the learner has bought: asking about it needs no membership. */
    isFromPackage: boolean
    /** To ask needs a membership that the learner doesn't have. */
    refuse: () => void
  }
}

/** One question on the answer card. A stranger is told no ids. */
export interface CardCell {
  questionId?: Id
  /** One of `RESULT`. */
  result: number
}

/** The questions of one type, in their order. */
export interface CardGroup {
  name: string
  notNum: number
  wrongNum: number
  partNum: number
  /** How many are right. */
  replyNum: number
  questionItems: CardCell[]
}
