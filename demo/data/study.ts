/** What the courses hold beside their lessons. {subject} is filled in. */

/** Asked about a lesson, by its place in the course, at one of its seconds. */
export interface AskedQuestion {
  lesson: number
  second: number
  content: string
  pictures?: number
  /** HTML. */
  reply?: string
}

/** The newest first. */
export const askedQuestions: AskedQuestion[] = [
  {
    lesson: 4, second: 245, content: '老师，表里这两行我总是记反，有没有好记的办法？我把笔记拍下来了。', pictures: 2,
    reply: '<p>可以记“先条件，后结果”：左边一列都是<b>条件</b>，右边一列都是<b>结果</b>。</p><p>你的笔记很清楚，第二张再补上例外情况就完整了。</p>',
  },
  { lesson: 3, second: 32, content: '这一讲和教材第几章对应？' },
  { lesson: 1, second: 75, content: '例题要先自己做一遍再听吗？', reply: '<p>建议先暂停，自己做两分钟，再听讲解。</p>' },
]

/** Stages of a package: the kinds of classes in each. */
export const stages: [name: string, classes: string[]][] = [
  ['基础阶段', ['精讲班', '新教材班', '自学班', '督学班', '速学班', '公需课']],
  ['强化阶段', ['真题班', '训练营', '复盘营', '任务课', '题库班']],
  ['冲刺阶段', ['串讲班']],
]

/** Courses of any exam that are given with a package, by its id. The first belongs to its first stage. */
export const gifts: Record<number, number[] | undefined> = { 110101: [110129, 110204, 110504] }

/** What learners say of a course, the newest first. */
export const evaluations: [grade: number, content: string][] = [
  [5, '老师讲得清楚，重点都会重复一遍，通勤路上听正合适。'],
  [5, '听完框架那一讲，整本书突然就连起来了。'],
  [4, '内容扎实，就是例题可以再多几道。'],
  [5, '每节课不长，午休能听完一节。'],
  [3, '零基础听着有点快，要回看两遍。'],
  [5, '讲义和视频对得上，打印出来边听边记。'],
  [4, '容易混淆的考点对比那一讲最值。'],
  [5, '老师回复提问很快，当天晚上就有答案。'],
  [2, '有两讲声音偏小，戴耳机才听得清。'],
  [5, '第二年备考了，这次终于听懂了。'],
  [4, '一点五倍速刚刚好。'],
  [5, '案例都是工作里会遇到的，听了马上能用。'],
  [5, '同事推荐来的，没有失望。'],
  [4, '冲刺部分很精练，考前又听了一遍。'],
  [3, '中规中矩，适合打基础。'],
  [5, '老师不念课件，会讲为什么。'],
  [5, '上下班各听一节，三周学完。'],
  [4, '希望每讲后面都有小测验。'],
  [5, '笔记功能很好用，难点一标，复习就看它。'],
  [1, '开头片头太长，希望能跳过。'],
  [5, '考试碰到了原题的思路，谢谢老师！'],
  [4, '画面简洁，手机上也看得清字。'],
  [5, '讲得细，进度也不拖。'],
]
