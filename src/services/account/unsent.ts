import { isOffline, storage } from '@/runtime'
import { untoldLessons } from '@/services/learning/learning-records'
import { sendAll } from '@/services/learning/waiting'
import { waitingFor, waitingHandIns } from '@/services/question/kept-answers'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import { formatPhoneDate } from '@/utils/format-date'
import { pause } from '@/utils/time'

/** In ms: so long who leaves an account waits for what can still go out. */
const PATIENCE = 3000
const GLANCE = 100

function findUnsent(): string {
  const { studentId } = useSession()
  if (!studentId) return ''
  const { answers, until } = waitingFor()
  const inOutbox = (name: string): number => storage.keys(`${name}:${studentId}:`).length
  const counts = [
    [waitingHandIns().length, `份试卷${until ? `（${formatPhoneDate(new Date(until), 'HH:mm')}前交卷有效）` : ''}`],
    [answers.length, '题答案'],
    [untoldLessons(), '节课的学习记录'],
    [inOutbox('writings'), '条留言'],
    [inOutbox('coinReceipts'), '笔学币充值'],
  ] as const
  return counts.flatMap(([count, what]) => (count ? `${count}${what}` : [])).join('、')
}

/** What the services have yet to hear of the member, who has to sign in on this phone again for that; empty if there is nothing. */
export async function unsentText(): Promise<string> {
  if (findUnsent() || useLearner().untoldMajor) sendAll()
  const end = Date.now() + PATIENCE
  while (findUnsent() && useSession().isLogin && !isOffline() && Date.now() < end) await pause(GLANCE)
  const unsent = findUnsent()
  return unsent && `还有${unsent}没有提交，本人在这部手机上重新登录后才会提交`
}
