import { computed, shallowRef, watch } from 'vue'
import { getSubject, type SubjectRow } from '@/services/majors'
import { endpoint } from '@/services/request'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import type { ExamAuthInfo } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'

const calls = {
  mySubject: endpoint<SubjectRow[]>('GET', '/api-pro/school/member/getMySubject'),
  vip: endpoint<ExamAuthInfo>('GET', '/api-pro/exam/vip/index'),
}

export const useSelectSubjectModule = registerModuleCustom('selectSubjectModule', () => {
  const learner = useLearner()
  const opened = shallowRef<SubjectRow[]>([])

  /** The current major's subjects, without those that the learner has hidden. */
  const subjectIdList = computed(() => learner.curSubjectList.filter(({ isShow }) => sameId(isShow, 0)))
  /** Those of them that the learner has courses for. */
  const mySubjectList = computed(() =>
    opened.value.flatMap(({ subjectId }) => subjectIdList.value.filter(({ value }) => sameId(value, subjectId))),
  )

  // As the first page of a run it comes before the home page has loaded them.
  watch(
    () => learner.curMajorId,
    (majorId) => {
      if (majorId && !learner.curSubjectList.length) void getSubject()
    },
    { immediate: true },
  )

  async function getMySubject(): Promise<void> {
    const { code, data } = await calls.mySubject()
    if (code === 200) opened.value = data ?? []
  }

  /** Loads what the member's question-bank membership opens in that subject. */
  async function getVip(subjectId: Id | null): Promise<void> {
    const session = useSession()
    if (!session.isLogin) return
    const { code, data } = await calls.vip({ specialtyId: learner.curMajorId, subjectId })
    if (code === 200) session.setExamAuthInfo(data)
  }

  return { subjectIdList, mySubjectList, getMySubject, getVip }
})
