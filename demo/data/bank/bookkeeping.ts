import { accountingDrills } from './accounting-drills'
import { accountingPractice } from './accounting-practice'
import { chapter, point, type QuestionPlan } from './write'

/** 会计基础: the questions of 初级会计实务, and a collection of calculations from past exams. */

/** Large papers are filled with the turns before. */
const FIRST_TURN = 130

const calculations = Array.from({ length: 301 }, (_, number): QuestionPlan => {
  const [, make] = accountingDrills[number % accountingDrills.length]!
  return { ...make(FIRST_TURN + Math.floor(number / accountingDrills.length)), isOriginal: true }
})

export const bookkeeping = [
  ...accountingPractice,
  chapter('专题一 会计信息化（试题整理中）'),
  chapter(
    '专题二 计算题',
    chapter('历年真题计算题', point('计算题汇编', ...calculations)),
    chapter('新大纲增补计算题（试题整理中）'),
  ),
]
