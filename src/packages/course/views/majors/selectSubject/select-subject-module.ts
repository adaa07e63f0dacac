import { computed } from 'vue'
import { useRows } from '@/page/answers'
import { usePage } from '@/runtime'
import { getVip } from '@/services/question/membership'
import { useSubjects } from '@/services/question/subjects'
import { getMySubject } from '@/services/school/majors'
import { useLearner } from '@/store/learner'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'

export const useSelectSubjectModule = registerModuleCustom(
  'selectSubjectModule',
  () => {
    const page = usePage()
    const learner = useLearner()
    const opened = useRows(getMySubject, () => ({ majorId: learner.curMajorId }))
    const subjects = useSubjects()

    /** They come together with those opened, which stand above them: a finger on its way hits what it aimed at. */
    const subjectIdList = computed(() => (opened.state === 'loading' ? [] : subjects.list))
    /** Those of them that the learner has courses for. */
    const mySubjectList = computed(() =>
      opened.rows.flatMap(({ subjectId }) => subjectIdList.value.filter(({ value }) => sameId(value, subjectId))),
    )

    page.onShow(opened.load)

    /** Loads what the member's question-bank membership opens in that subject. */
    async function loadVip(subjectId: Id | null): Promise<void> {
      const session = useSession()
      if (!session.isLogin) return
      const { code, data } = await getVip({ subjectId })
      if (code === 200) session.setExamAuthInfo(data)
    }

    const isWaiting = computed(() => Boolean(learner.curMajorId) && (!learner.hasSubjects || opened.state === 'loading'))

    return { subjectIdList, mySubjectList, isFailed: computed(() => subjects.isFailed), isWaiting, loadSubjects: subjects.load, loadVip }
  },
)
