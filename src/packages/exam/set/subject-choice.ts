import { reactive, ref, shallowRef, watch } from 'vue'
import { tell } from '@/calls'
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
export function useSubjectChoice() {
  const learner = useLearner()
  const session = useSession()
  /** A copy: what the other pages go by changes once the service has taken it over. */
  const subjectIdList = shallowRef<Subject[]>([])
  const state = ref<'loading' | 'failed' | 'done'>('loading')
  const reason = ref('')
  let hasChanged = false

  const isOurs = (choice: typeof latest): boolean => sameId(choice?.uid, session.uid) && sameId(choice?.majorId, learner.curMajorId)

  /** What is yet to be saved, or else what the service has. */
  function take(): void {
    if (latest && isOurs(latest)) subjectIdList.value = latest.subjects
    else if (learner.hasSubjects) subjectIdList.value = learner.curSubjectList
  }

  /** One after the other, so that the service ends with the newest; those that it has overtaken needn't be sent. */
  function save(subjects: Subject[]): void {
    hasChanged = true
    subjectIdList.value = subjects
    const majorId = learner.curMajorId
    const own = (latest = { uid: session.uid, majorId, subjects })
    saved = saved.then(async () => {
      if (latest !== own) return
      const settings = subjects.map(({ value, isShow }) => ({ subjectId: value!, isShow: Number(isShow) }))
      const isSaved = await updateSubjects({ majorId, settings }, { memberId: own.uid }).then(() => true, tell)
      if (latest === own) latest = undefined
      if (!isSaved) take()
      else if (isOurs(own)) learner.setSubjects(majorId, subjects)
    })
  }

  async function load(): Promise<void> {
    state.value = 'loading'
    const isSaving = latest !== undefined
    const answer = await getSubject()
    const show = (): void => void (hasChanged || take())
    show()
    reason.value = answer.reason
    state.value = answer.isLoaded ? 'done' : 'failed'
    // This answer may be older than what has been saved meanwhile.
    if (hasChanged || isSaving) saved = saved.then(getSubject).then(show)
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
