import { change, endpoint, orNothing, outcomeOf } from '@/calls'
import { reasonOf } from '@/page'
import { examMenu } from '@/services/question/bank-tab'
import { provinceOf } from '@/store/exam'
import { useLearner } from '@/store/learner'
import type { FavorMajor, MajorCategory, Subject } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'
import { isRecord, rowsIn } from '@/utils/records'

/** A subject as the service lists it. */
export interface SubjectRecord {
  subjectId: Id
  subjectName: string
  abbrName?: string
  isShow?: number
}

/** Makes a major the member's current one at the service. */
const updateMemberMajor = change('POST', '/api-pro/school/member/choseMajor', { repeats: true })
/** Keeps the member's exam intentions, in their order. */
export const saveFavorMajors = change('POST', '/api-pro/school/member/choseMultIntentionMajor', { repeats: true })
export const getFavorMajors = endpoint<{ majorId: Id; majorName: string }[]>('GET', '/api-pro/school/member/major/list', { reads: {} })
/** The subjects of a major as the member has set them. */
const getSubjectSettings = endpoint<SubjectRecord[]>('GET', '/api-pro/school/member/mySubject/setting')
/** Those that the member has courses for. */
export const getMySubject = endpoint<SubjectRecord[]>('GET', '/api-pro/school/member/getMySubject')
const zKGetZkSubject = endpoint<SubjectRecord[]>('GET', '/api-pro/school/org/zk/getZkSubject')

const toSubject = (row: SubjectRecord): Subject => ({ ...row, value: row.subjectId, label: row.abbrName || row.subjectName })

/**
 * The intentions that this school can keep, each once and in its order. A self-study specialty stays only where
 * self-study is taught, and none under the id that it has in the major tree. Without a tree nothing is known yet.
 */
export function keepIntentions(intentions: FavorMajor[], tree: MajorCategory[]): FavorMajor[] {
  if (!tree.length) return intentions
  const selfStudy = tree.filter((category) => category.code === 'zk')
  const misnamed = selfStudy.flatMap((category) => category.children ?? [])
  return uniqueBy(intentions, ({ value }) => value).filter(
    ({ value, specialtyId }) => (selfStudy.length || !specialtyId) && !misnamed.some((major) => sameId(major.value, value)),
  )
}

/** Of the intentions those to show. The others stay stored, for when the learner returns to that province or school. */
export function intentionsIn(province: Id | null | undefined, majorDicts: MajorCategory[], intentions: FavorMajor[]): FavorMajor[] {
  const isTaught = (id: Id): boolean => majorDicts.some(({ children }) => children?.some(({ value }) => sameId(value, id)))
  return intentions.filter((major) => (major.specialtyId ? province && sameId(provinceOf(major), province) : !majorDicts.length || isTaught(major.value)))
}

/** What is picked here belongs to whoever is signed in, or to the next who signs in. What a former member has picked stays theirs. */
export function keepPicked(intentions: FavorMajor[]): void {
  const memberId = useSession().uid || undefined
  useLearner().setFavorMajors(intentions.map((major) => ({ memberId, ...major })))
}

/** Drops the stored intentions that the school can't keep. Stores nothing when all can stay. */
export function filterFavorMajors(): void {
  const { favorMajors, majorDicts, setFavorMajors } = useLearner()
  const kept = keepIntentions(favorMajors, majorDicts)
  if (kept.length < favorMajors.length) setFavorMajors(kept)
}

/** Loads the subjects of the current exam as the learner has set them; a guest is offered all of them. Tells whether they are there, else why not. */
export async function getSubject(): Promise<{ isLoaded: boolean; reason: string }> {
  const learner = useLearner()
  const { curMajorId: majorId, isZk } = learner
  const exam = learner.curMajor as FavorMajor
  const asked = Promise.all([
    // The school's majors bring theirs along.
    isZk && !exam.children && zKGetZkSubject({ regionCategoryId: exam.majorId }, { quiet: true }).then(rowsIn),
    useSession().isLogin && getSubjectSettings({ majorId }, { quiet: true }).then(rowsIn),
  ])
  const { data: [ofSpecialty, own] = [], refusal } = await outcomeOf(asked)
  if (ofSpecialty === undefined || own === undefined) return { isLoaded: false, reason: reasonOf(refusal) }
  const all = ofSpecialty ? ofSpecialty.map((row) => ({ ...toSubject(row), label: row.subjectName })) : exam.children
  if (sameId(majorId, learner.curMajorId)) {
    if (ofSpecialty) learner.describe({ ...exam, children: all })
    if (own) learner.setSubjects(majorId, own.map(toSubject))
    else if (all)
      learner.setSubjects(
        majorId,
        all.map((subject) => ({ ...subject, isShow: 0 })),
      )
  }
  return { isLoaded: Boolean(own || all), reason: '' }
}

/** Loads the question-bank menu of the current major. */
export async function getExamMenu(): Promise<void> {
  const learner = useLearner()
  const majorId = learner.curMajorId
  const menu = await examMenu({ majorId }, { quiet: true }).catch(orNothing)
  if (isRecord(menu) && sameId(majorId, learner.curMajorId)) learner.setExamMenuData(menu)
}

let told: Promise<unknown> = Promise.resolve()

/** The service hears of the learner's choice, also of one made without a network or as a guest. One call after the other, so that it ends with the last. */
export function tellUntoldMajor(): void {
  const learner = useLearner()
  const { isLogin, uid } = useSession()
  const isUntold = (): boolean => Boolean(learner.untoldMajor && learner.curMajor.value) && sameId(learner.untoldMajor, learner.curMajorId)
  if (!isLogin || !isUntold()) return
  const tell = async (): Promise<void> => {
    if (!isUntold()) return
    const exam = learner.curMajor as FavorMajor
    await updateMemberMajor({ userId: uid, majorId: exam.value }, { quiet: true, memberId: uid })
    if (learner.isCurrent(exam)) learner.setUntoldMajor('')
  }
  told = told.then(tell).catch(orNothing)
}

/** The exam is the current one from here on. The service hears of it first: a reload meanwhile doesn't undo the choice. */
export async function changeMajor(exam: FavorMajor): Promise<void> {
  useLearner().choose(exam)
  tellUntoldMajor()
  await Promise.all([getSubject(), getExamMenu()])
}
