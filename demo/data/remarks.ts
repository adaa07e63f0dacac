/*
 * Holds two fixed lists, notes and questions, that tie each entry to a course by its id and, with
 * one exception, to a lesson and a second in it. Nothing is computed or sorted here: entries carry
 * no date, so their place in the list is all that tells their age, and a new one belongs at the
 * top. Questions take the shape of those asked within a single course and add the course, since
 * this list spans several.
 */
import type { AskedQuestion } from './study'

/** What a diligent learner has written beside her lessons, the newest first. */

export interface Noted {
  courseId: number
  /**
   * Missing together with `second` when a note is about the course as a whole, as the one for
   * 110161 is.
   */
  lesson?: number
  second?: number
  content: string
  /**
   * Set or left out; the type does not allow false.
   */
  hard?: true
}

/**
 * Unlike a note, a question must have a lesson and a second, because the type it extends requires
 * both.
 */
export interface OwnQuestion extends AskedQuestion {
  courseId: number
}

export const dailyNotes: Noted[] = [
  { courseId: 110103, lesson: 4, second: 75, content: '现值和终值先画现金流量图，箭头方向别画反。', hard: true },
  { courseId: 110161, content: '说明会：报名前先把社保记录打印好，审核要用。' },
  { courseId: 110103, lesson: 4, second: 312, content: '利率和期数的单位要一致：按月计息就用月利率。', hard: true },
  { courseId: 110104, lesson: 4, second: 96, content: '总时差看最迟，自由时差看紧后。' },
  { courseId: 110103, lesson: 3, second: 41, content: '这一讲的表格自己默写一遍。' },
  { courseId: 110104, lesson: 4, second: 258, content: '关键线路可能不止一条，四条都要算。', hard: true },
  { courseId: 110104, lesson: 3, second: 22, content: '三控三管一协调，按字头记。' },
  { courseId: 110107, lesson: 4, second: 130, content: '每天先做十道题，再看新课。' },
  { courseId: 110103, lesson: 2, second: 64, content: '题干里有“不包括”，先圈出来。' },
  { courseId: 110107, lesson: 3, second: 18, content: '周末留半天，只复盘错题。' },
  { courseId: 110103, lesson: 1, second: 50, content: '听课顺序：框架、例题、讲义。' },
  { courseId: 110136, lesson: 4, second: 203, content: '真题常把条件藏在附注里。' },
  { courseId: 110404, lesson: 4, second: 144, content: '综合单价不含规费和税金。', hard: true },
]

/**
 * An entry without `reply` is still unanswered, like the one at second 420 of 110104. Replies are
 * HTML, so a literal < in one has to be escaped.
 */
export const dailyQuestions: OwnQuestion[] = [
  {
    courseId: 110103, lesson: 4, second: 87, content: '老师，这两道例题都是求年金，为什么一道要先折现？题目我拍下来了。', pictures: 2,
    reply: '<p>看第一笔钱在<b>哪一年</b>发生：第二道从第三年开始付，所以先折到第二年末。</p><p>再折一次，就回到今天了。</p>',
  },
  { courseId: 110104, lesson: 4, second: 420, content: '虚工作要不要算进持续时间？' },
  { courseId: 110103, lesson: 3, second: 32, content: '名义利率会单独考计算题吗？', reply: '<p>会，通常和有效利率一起考，换算公式要记牢。</p>' },
  { courseId: 110104, lesson: 3, second: 15, content: '讲义第二页的图和视频里不一样，以哪个为准？', reply: '<p>以讲义为准，图是今年更新的。</p>' },
  { courseId: 110107, lesson: 4, second: 200, content: '每天只有一小时，先学哪一科合适？', reply: '<p>先学公共课，三科都用得上。</p>' },
  { courseId: 110103, lesson: 2, second: 71, content: '选项里两个说法都对，怎么选？', reply: '<p>选和题干问法最贴近的那个。</p>' },
  { courseId: 110404, lesson: 4, second: 166, content: '措施费在哪些情况下可以调整？', reply: '<p>工程变更引起施工方案改变时，按合同约定调整。</p>' },
  { courseId: 110103, lesson: 1, second: 12, content: '需要自己准备计算器吗？', reply: '<p>平时练习可以用，考场提供电子计算器。</p>' },
  { courseId: 110104, lesson: 5, second: 20, content: '这一讲能不能配一套练习题？', reply: '<p>题库“章节练习”里有对应的题。</p>' },
  { courseId: 110136, lesson: 4, second: 90, content: '近三年的真题要做几遍？', reply: '<p>两遍：第一遍计时，第二遍只做错题。</p>' },
  { courseId: 110404, lesson: 3, second: 58, content: '定额和清单要一起背吗？', reply: '<p>先弄懂清单，定额会查就行。</p>' },
  { courseId: 110107, lesson: 3, second: 44, content: '错过直播可以看回放吗？', reply: '<p>可以，回放在“学习”里。</p>' },
]
