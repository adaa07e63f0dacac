import type { Film } from './lessons'

/** What a film asks in the courses that have to be worked through. */

export interface Question {
  /** In seconds, as is where its answer can be heard again. */
  at: number
  from: number
  text: string
  right: string[]
  wrong: string[]
  why: string
  /** The learner has to know the answer. */
  strict?: true
}

export const questions: Partial<Record<Film, Question[]>> = {
  listen: [
    {
      at: 10, from: 0, text: '听课之前，先做什么？',
      right: ['看一遍目录'], wrong: ['做一套真题', '抄一遍讲义'],
      why: '知道这一讲在整门课里的位置，听的时候就不容易走神。',
    },
    {
      at: 30, from: 20, text: '在路上怎样听课？（多选）',
      right: ['一次只听一个知识点', '不必一口气听完'], wrong: ['把整节课一口气听完'],
      why: '路上时间短，一个知识点大约十分钟，听完就停一停。', strict: true,
    },
  ],
}
