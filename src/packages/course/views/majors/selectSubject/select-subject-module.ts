import { computed, ref, watch } from 'vue'
import { usePage } from '@/runtime'
import { useRows } from '@/services/answers'
import { getVip } from '@/services/exams'
import { getMySubject, getSubject } from '@/services/majors'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'

export const useSelectSubjectModule = registerModuleCustom(
  'selectSubjectModule',
  () => {
    const page = usePage()
    const learner = useLearner()
    const opened = useRows(getMySubject, () => ({ specialtyId: learner.curMajorId }), { beside: true })
    const isFailed = ref(false)

    /**
     * The current major's subjects, without those that the learner has hidden; none while they are still the former
     * major's. They come together with those opened, which stand above them: a finger on its way hits what it aimed at.
     */
    const subjectIdList = computed(() =>
      learner.hasSubjects && opened.state !== 'loading' ? learner.curSubjectList.filter(({ isShow }) => sameId(isShow, 0)) : [],
    )
    /** Those of them that the learner has courses for. */
    const mySubjectList = computed(() =>
      opened.rows.flatMap(({ subjectId }) => subjectIdList.value.filter(({ value }) => sameId(value, subjectId))),
    )

    async function loadSubjects(): Promise<void> {
      isFailed.value = false
      if (learner.curMajorId && !learner.hasSubjects) isFailed.value = !(await getSubject())
    }
    // As the first page of a run it comes before anybody has loaded them.
    watch(() => learner.curMajor, loadSubjects)
    page.onShow(() => {
      void loadSubjects()
      void opened.load()
    })

    /** Loads what the member's question-bank membership opens in that subject. */
    async function loadVip(subjectId: Id | null): Promise<void> {
      const session = useSession()
      if (!session.isLogin) return
      const { code, data } = await getVip({ specialtyId: learner.curMajorId, subjectId })
      if (code === 200) session.setExamAuthInfo(data)
    }

    const isWaiting = computed(() => Boolean(learner.curMajorId) && (!learner.hasSubjects || opened.state === 'loading'))

    return { subjectIdList, mySubjectList, isFailed, isWaiting, loadSubjects, loadVip }
  },
  { showLoadding: false },
)
