/** What learners can have the school tell them about their exam. */
export interface MessageKind {
  name: string
  /** By which the phone asks for the permission. */
  tempId: string
  /** The school offers it, and then refuses. */
  closed?: true
}

export const messageKinds: MessageKind[] = [
  { name: '报名开始提醒', tempId: 'exam-signup' },
  { name: '准考证打印提醒', tempId: 'exam-ticket' },
  { name: '考试时间提醒', tempId: 'exam-day' },
  { name: '成绩公布提醒', tempId: 'exam-score' },
  { name: '证书领取提醒', tempId: 'exam-certificate' },
  { name: '补考安排提醒', tempId: 'exam-again', closed: true },
]
