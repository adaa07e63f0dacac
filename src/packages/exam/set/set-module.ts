import { reactive, ref, shallowRef, watch } from 'vue'
import { toast } from '@/runtime'
import { updateSubjects } from '@/services/question/subject-settings'
import { getSubject } from '@/services/school/majors'
import { useLearner } from '@/store/learner'
import type { Subject } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'

export const isShown = ({ isShow }: Subject): boolean => sameId(isShow, 0)

/** What is on its way to the service, also after its page was closed: opened again, the page begins with that. */
let saved = Promise.resolve()
let latest: { uid: Id; majorId: Id | null; subjects: Subject[] } | undefined

/** The subjects of the current exam, as the learner brings them into order here. Every change is kept at once. */
export function useSetModule() {
  const learner = useLearner()
  const session = useSession()
  /** A copy: what the other pages go by changes once the service has taken it over. */
  const subjectIdList = shallowRef<Subject[]>([])
  const state = ref<'loading' | 'failed' | 'done'>('loading')
  const reason = ref('')
  let hasChanged = false

  function take(): void {
    if (latest && sameId(latest.uid, session.uid) && sameId(latest.majorId, learner.curMajorId)) {
      hasChanged = true
      subjectIdList.value = latest.subjects
    }
    if (!hasChanged && learner.hasSubjects) subjectIdList.value = learner.curSubjectList
  }

  /** One after the other, so that the service ends with the newest; those that it has overtaken needn't be sent. */
  function save(subjects: Subject[]): void {
    hasChanged = true
    subjectIdList.value = subjects
    const majorId = learner.curMajorId
    const own = { uid: session.uid, majorId, subjects }
    latest = own
    saved = saved.then(async () => {
      if (latest !== own) return
      const settings = subjects.map(({ value, isShow }) => ({ subjectId: value!, isShow: Number(isShow) }))
      const { code } = await updateSubjects({ majorId, settings }, { noLoading: true, memberId: own.uid })
      if (code === 200) await getSubject()
      if (latest === own) latest = undefined
    })
  }

  async function load(): Promise<void> {
    state.value = 'loading'
    const answer = await getSubject()
    take()
    reason.value = answer.reason
    state.value = answer.isLoaded ? 'done' : 'failed'
    // This answer may be older than what has been saved meanwhile.
    if (hasChanged) saved = saved.then(async () => void (await getSubject()))
  }

  const withShow = (id: Id | null, isShow: number): Subject[] =>
    subjectIdList.value.map((subject) => (sameId(subject.value, id) ? { ...subject, isShow } : subject))

  async function toggle(subject: Subject): Promise<void> {
    const next = withShow(subject.value, isShown(subject) ? 1 : 0)
    if (next.some(isShown)) return save(next)
    subjectIdList.value = next
    void toast('至少保留一个科目')
    await pause(100)
    save(withShow(subject.value, 0))
  }

  // Another exam, or another member, has other subjects.
  watch(
    () => [learner.curMajorId, session.uid],
    () => {
      hasChanged = false
      subjectIdList.value = []
      void load()
    },
  )
  take()
  void load()

  return reactive({ subjectIdList, state, reason, load, reorder: save, toggle })
}
