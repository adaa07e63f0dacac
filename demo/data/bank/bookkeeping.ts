/*
 * Puts together the trees of two subjects from chapters shared with other subjects, and adds a
 * fixed set of calculations made once, when the module loads. `economicLaw` is read by position,
 * so its second and third chapters have to stay where they are.
 */
import { accountingDrills } from './accounting-drills'
import { accountingPractice } from './accounting-practice'
import { economicLaw } from './economic-law'
import { chapter, judgement, multiple, point, shared, type QuestionPlan } from './write'

/** 会计上岗考核: the questions of 初级会计实务 with a collection of calculations from past exams, and the law for bookkeepers. */

/** Large papers are filled with the turns before. */
const FIRST_TURN = 130

/**
 * Goes through the drills in rounds, each round one turn further: with 16 drills, number 0 is the
 * first drill at turn 130, number 16 the same one at 131, and the last, 300, reaches turn 148.
 */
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

export const bookkeepersLaw = [
  chapter('第一章 会计法律制度', ...economicLaw[1]!.points),
  chapter('第二章 支付结算法律制度', ...economicLaw[2]!.points),
  chapter(
    '第三章 会计职业道德',
    point(
      '会计人员职业道德规范',
      ...shared(['坚持诚信，守法奉公', '坚持准则，守责敬业', '坚持学习，守正创新'], [
        ['“三坚三守”中，对会计人员的自律要求是（　）。', 'A', '诚信是会计人员的立身之本，三句话分别是自律、履职和发展的要求。'],
        ['“三坚三守”中，对会计人员的履职要求是（　）。', 'B', '会计人员应当严格执行准则制度，保证会计信息真实完整。'],
        ['“三坚三守”中，对会计人员的发展要求是（　）。', 'C', '会计人员应当不断学习，适应新形势、新要求。'],
      ]),
      judgement('单位负责人要求会计人员做假账时，会计人员应当服从。', false, '会计人员应当坚持准则，拒绝办理违法的会计事项，并有权检举。'),
      multiple('下列做法中，违反会计职业道德的有（　）。', ['泄露本单位的商业秘密', '虚开发票报销', '按规定拒绝不真实的原始凭证', '利用职务便利挪用公款'], 'ABD', '对不真实、不合法的原始凭证，会计人员有权不予接受，并向单位负责人报告。'),
    ),
  ),
]
