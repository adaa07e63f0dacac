import { useLearner } from '@/store/learner'
import type { Area, FavorMajor, MajorCategory, Subject } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { uniqueBy } from '@/utils/lists'
import { endpoint } from './request'

/** A subject as the service lists it. */
export interface SubjectRow {
  subjectId: Id
  subjectName: string
  abbrName?: string
  isShow?: number
}

const calls = {
  choseMajor: endpoint('POST', '/api-pro/school/member/choseMajor'),
  mySubjects: endpoint<SubjectRow[]>('GET', '/api-pro/school/member/mySubject/setting'),
  specialtySubjects: endpoint<SubjectRow[]>('GET', '/api-pro/school/org/zk/getZkSubject'),
  examMenu: endpoint<Record<string, unknown>>('GET', '/api-pro/exam/config/menu', { noCheckAuth: true }),
}

/** What can be studied: the specialties of the chosen province, and the school's majors. */
interface Offer {
  adress: Area | ''
  majorDicts: MajorCategory[]
}

/** The id that an intention has as the current major: a self-study specialty goes by its `specialtyId`. */
export const majorIdOf = ({ specialtyId, value }: FavorMajor): Id => specialtyId || value

export const isCurrentMajor = (major: FavorMajor): boolean => sameId(majorIdOf(major), useLearner().curMajorId)

const toSubject = (row: SubjectRow): Subject => ({ ...row, value: row.subjectId, label: row.abbrName || row.subjectName })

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
export function intentionsIn({ adress, majorDicts }: Offer, intentions: FavorMajor[]): FavorMajor[] {
  const province = adress && adress.value
  const isTaught = (id: Id): boolean => majorDicts.some(({ children }) => children?.some(({ value }) => sameId(value, id)))
  return intentions.filter(({ value, specialtyId, ancestors }) =>
    specialtyId ? province && sameId(ancestors?.split(',')[2], province) : !majorDicts.length || isTaught(value),
  )
}

/** Drops the stored intentions that the school can't keep. Stores nothing when all can stay. */
export function filterFavorMajors(): void {
  const { favorMajors, majorDicts, setFavorMajors } = useLearner()
  const kept = keepIntentions(favorMajors, majorDicts)
  if (kept.length < favorMajors.length) setFavorMajors(kept)
}

/** Makes a major or specialty the current one for the whole app. What belongs to it is loaded by the calls below. */
function setCurrentMajor(major: FavorMajor): void {
  const learner = useLearner()
  learner.setIsZk(Boolean(major.specialtyId))
  learner.setCurMajorId(majorIdOf(major))
  // Its name and its course lists are needed before its subjects have arrived.
  learner.setZkMajorData(major.specialtyId ? { ...major, children: undefined } : {})
}

/** Completes the current specialty with its subjects; an answer for one that is no longer current is dropped. */
export async function loadSpecialtySubjects(specialty: FavorMajor): Promise<void> {
  const { code, data } = await calls.specialtySubjects({ regionCategoryId: specialty.majorId })
  if (code !== 200 || !isCurrentMajor(specialty)) return
  const children = (data ?? []).map((row) => ({ ...toSubject(row), label: row.subjectName }))
  useLearner().setZkMajorData({ ...specialty, children })
}

/** Loads the subjects of the current major as the learner has set them; a guest is offered all of them. */
export async function getSubject(): Promise<void> {
  const learner = useLearner()
  if (!useSession().isLogin) {
    return learner.setCurSubjectList((learner.curMajor.children ?? []).map((subject) => ({ ...subject, isShow: 0 })))
  }
  const majorId = learner.curMajorId
  const { code, data } = await calls.mySubjects({ specialtyId: majorId })
  if (code === 200 && sameId(majorId, learner.curMajorId)) learner.setCurSubjectList((data ?? []).map(toSubject))
}

/** Loads the question-bank menu of the current major. */
export async function getExamMenu(): Promise<void> {
  const learner = useLearner()
  const majorId = learner.curMajorId
  const { code, data } = await calls.examMenu({ majorId })
  if (code === 200 && sameId(majorId, learner.curMajorId)) learner.setExamMenuData(data)
}

/** Tells the service what the member studies now, unless they have moved on to another major meanwhile. */
async function updateMemberMajor(major: FavorMajor): Promise<void> {
  const { isLogin, uid } = useSession()
  if (isLogin && isCurrentMajor(major)) await calls.choseMajor({ userId: uid, majorId: major.value })
}

/** All of it, one after the other: current, its subjects, its question-bank menu, and the service knows. */
export async function changeMajor(major: FavorMajor): Promise<void> {
  setCurrentMajor(major)
  if (major.specialtyId) await loadSpecialtySubjects(major)
  await getSubject()
  await getExamMenu()
  await updateMemberMajor(major)
}
