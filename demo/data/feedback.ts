/** What learners write to the school about the app. */

export const feedbackTypes = ['功能建议', '课程内容', '播放问题', '题目纠错', '订单支付', '其他']

export interface FormerFeedback {
  /** How many days ago; the school answers on the next day. */
  ago: number
  /** Its place among the types. */
  type: number
  content: string
  reply: string
  /** That came with the answer: its name, and which of the school's documents it is. */
  file?: [name: string, file: string]
}

export const learnersFeedback: FormerFeedback[] = [
  {
    ago: 3, type: 1, content: '上下班路上想看纸质的提纲，能发一份可以打印的吗？', reply: '您好，提纲在附件里，打开后就可以打印。祝您学习顺利！',
    file: ['课程提纲.pdf', 'outline.pdf'],
  },
  { ago: 11, type: 2, content: '晚上回看直播时，声音有点小。', reply: '您好，回放的音量已经调整，请再打开试试。谢谢您告诉我们！' },
  { ago: 17, type: 3, content: '有一道单选题的选项 B 和 D 一样。', reply: '您好，这道题已经改好了。谢谢您的细心！' },
  { ago: 45, type: 0, content: '希望可以倍速播放。', reply: '您好，播放时点“倍速”就可以选择速度。祝您学习顺利！' },
]
