import { computed, reactive, watch } from 'vue'
import { change } from '@/calls'
import { keptChoice, onGivenBack, sendOnce, useAction, useCount } from '@/page'
import { schoolNow, usePage } from '@/runtime'
import { useChosenPoints } from '@/services/question/chosen-points'
import { followMembership, getBenefitNum, holds, isAbout, useMembership } from '@/services/question/membership'
import { PAPER_TYPE } from '@/services/question/paper-types'
import { beginPaper } from '@/services/question/start'
import { usePracticeSubject } from '@/services/question/subjects'
import { useLearner } from '@/store/learner'
import type { Subject } from '@/store/records'
import { useSession } from '@/store/session'
import { formatDate } from '@/utils/format-date'
import type { Choice } from '@/utils/form-field'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { useNumberField } from './number-field'

/** A paper that was assembled for this learner. */
interface CustomPaper {
  id: Id
  score: number
  /** Minutes. */
  limitTime: number
}

/** Each paper uses up one of the membership's. */
const customize = change<CustomPaper>('POST', '/api-pro/exam/paper/customize', { needed: true })
/** The last one, also for who has left while it was made, and asked for it again. */
let made: CustomPaper

const BENEFIT = 'B105'
const paperType = PAPER_TYPE.assembled

export const difficulties: Choice[] = [
  { label: '全部', value: '' },
  { label: '容易', value: 1 },
  { label: '一般', value: 2 },
  { label: '难', value: 3 },
  { label: '较难', value: 4 },
  { label: '非常难', value: 5 },
]

export function useMakeUp() {
  const page = usePage<{ curSubjectId: string }>()
  const session = useSession()
  const { curSubjectId } = givenIn(page.query)
  // Another one may have been chosen here since.
  if (curSubjectId && !page.wasOpen) useLearner().setCurSubjectId(curSubjectId)
  const subject = usePracticeSubject()
  const points = useChosenPoints(subject, { anew: !page.wasOpen })

  const name = keptChoice('name', '')
  const difficulty = keptChoice<Id>('difficulty', '')
  /** Only the chosen points are asked about. */
  const isShow = keptChoice('isShow', false)
  const num = useNumberField('num', 30, 20)
  const time = useNumberField('time', 60, 20)

  watch(
    () => subject.label,
    (label) => label && !name.value && (name.value = `${formatDate(new Date(schoolNow()))} ${label}`),
    { immediate: true },
  )
  onGivenBack<Subject>('selectSub', ({ label }) => (name.value = formatDate(new Date(schoolNow())) + label))

  followMembership(subject)
  const membership = useMembership()
  /** Known to have no papers assembled in this subject. */
  const isClosed = computed(() => isAbout(session.examAuthInfo, subject.value) && !holds(session.examAuthInfo, BENEFIT))
  const uses = useCount(getBenefitNum, () => {
    const { examAuthInfo } = session
    const isOpen = isAbout(examAuthInfo, subject.value) && !isClosed.value
    return isOpen ? { code: BENEFIT, vipId: examAuthInfo.vipId, subjectId: subject.value } : undefined
  })

  function missing(): string | undefined {
    if (!num.text) return '请输入题目数量'
    if (!time.text) return '请输入做题时间'
    return isShow.value && !points.list.length ? '请选择知识点' : undefined
  }

  async function begin(subjectId: Id): Promise<void> {
    const questionNum = Number(num.text)
    const wish = {
      name: name.value,
      difficult: difficulty.value || null,
      knowledgeList: isShow.value ? points.list : [],
      subjectId,
      questionNum,
      limitTime: Number(time.text),
      vipId: session.examAuthInfo.vipId,
    }
    const send = async () => (made = await customize(wish))
    // It may have been counted also when no answer has come.
    await sendOnce(['customize'], { send, content: wish, maybe: '试卷可能已生成，可在历史组卷中查看' }).finally(() => void uses.load())
    const { id, score, limitTime } = made
    // Who has left, or chosen another subject, finds the paper among their records.
    if (!page.isFront() || !sameId(subject.value, subjectId)) return
    const paper = { id, name: wish.name, paperType, subjectId, questionCount: questionNum, score }
    const started = { examType: 1, answerTime: limitTime }
    await beginPaper(page.open, paper, started, { isOriginal: 0, subjectId, examTime: limitTime })
    num.clear()
    time.clear()
    isShow.value = false
  }

  const create = useAction(async () => {
    num.settle()
    time.settle()
    if (!name.value.trim()) throw '请输入试卷名称'
    const subjectId = subject.value!
    if (!(await membership.allows(BENEFIT, subjectId)) || !page.isFront()) return
    const gap = missing()
    // Of a whole form only the service refuses: it may give a paper that was counted, but never answered, once more.
    if (gap) throw uses.data?.count === 0 ? '已经没有组卷次数' : gap
    await begin(subjectId)
  })

  return reactive({ subject, points, name, difficulty, isShow, num, time, membership, isClosed, uses, create })
}
