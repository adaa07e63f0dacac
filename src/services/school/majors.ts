import { endpoint } from '@/calls/request'
import { reasonOf } from '@/page/answers'
import { examMenu } from '@/services/question/bank-tab'
import { useLearner } from '@/store/learner'
import type { Area, FavorMajor, MajorCategory, Subject } from '@/store/records'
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
const updateMemberMajor = endpoint('POST', '/api-pro/school/member/choseMajor')
/** Keeps the member's exam intentions, in their order. */
export const saveFavorMajors = endpoint('POST', '/api-pro/school/member/choseMultIntentionMajor')
export const getFavorMajors = endpoint<{ majorId: Id; majorName: string }[]>('GET', '/api-pro/school/member/major/list', { reads: {} })
/** The subjects of a major as the member has set them. */
const getSubjectSettings = endpoint<SubjectRecord[]>('GET', '/api-pro/school/member/mySubject/setting')
/** Those that the member has courses for. */
export const getMySubject = endpoint<SubjectRecord[]>('GET', '/api-pro/school/member/getMySubject')
const zKGetZkSubject = endpoint<SubjectRecord[]>('GET', '/api-pro/school/org/zk/getZkSubject')

/** What can be studied: the specialties of the chosen province, and the school's majors. */
interface Offer {
  adress: Area | ''
  majorDicts: MajorCategory[]
}

/** The id that an intention has as the current major: a self-study specialty goes by its `specialtyId`. */
export const majorIdOf = ({ specialtyId, value }: FavorMajor): Id => specialtyId || value

export const isCurrentMajor = (major: FavorMajor): boolean => sameId(majorIdOf(major), useLearner().curMajorId)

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
export function intentionsIn({ adress, majorDicts }: Offer, intentions: FavorMajor[]): FavorMajor[] {
  const province = adress && adress.value
  const isTaught = (id: Id): boolean => majorDicts.some(({ children }) => children?.some(({ value }) => sameId(value, id)))
  return intentions.filter(({ value, specialtyId, ancestors }) =>
    specialtyId ? province && sameId(ancestors?.split(',')[2], province) : !majorDicts.length || isTaught(value),
  )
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

/** Makes a major or specialty the current one for the whole app. What belongs to it is loaded by the calls below. */
function setCurrentMajor(major: FavorMajor): void {
  const learner = useLearner()
  learner.setIsZk(Boolean(major.specialtyId))
  learner.setCurMajorId(majorIdOf(major))
  // Its name and its course lists are needed before its subjects have arrived.
  learner.setZkMajorData(major.specialtyId ? { ...major, children: undefined } : {})
  learner.setSubjects('', [])
  learner.setLinkedMajor('')
}

/** Completes the current specialty with its subjects; an answer for one that is no longer current is dropped. */
export async function loadSpecialtySubjects(specialty: FavorMajor): Promise<void> {
  const { code, data } = await zKGetZkSubject({ regionCategoryId: specialty.majorId }, { quiet: true })
  const rows = code === 200 && rowsIn(data)
  if (!rows || !isCurrentMajor(specialty)) return
  useLearner().setZkMajorData({ ...specialty, children: rows.map((row) => ({ ...toSubject(row), label: row.subjectName })) })
}

/** Loads the subjects of the current major as the learner has set them; a guest is offered all of them. Tells whether they are there, else why not. */
export async function getSubject(): Promise<{ isLoaded: boolean; reason: string }> {
  const learner = useLearner()
  const majorId = learner.curMajorId
  if (!useSession().isLogin) {
    const { children } = learner.curMajor
    if (children) learner.setSubjects(majorId, children.map((subject) => ({ ...subject, isShow: 0 })))
    return { isLoaded: Boolean(children), reason: '' }
  }
  const reply = await getSubjectSettings({ majorId }, { quiet: true })
  const rows = reply.code === 200 && rowsIn(reply.data)
  if (rows && sameId(majorId, learner.curMajorId)) learner.setSubjects(majorId, rows.map(toSubject))
  return { isLoaded: Boolean(rows), reason: reasonOf(reply) }
}

/** Loads the question-bank menu of the current major. */
export async function getExamMenu(): Promise<void> {
  const learner = useLearner()
  const majorId = learner.curMajorId
  const { code, data } = await examMenu({ majorId }, { quiet: true })
  if (code === 200 && isRecord(data) && sameId(majorId, learner.curMajorId)) learner.setExamMenuData(data)
}

let told: Promise<unknown> = Promise.resolve()

/** One after the other, so that the service ends with the learner's last choice. */
function tellMajor(major: FavorMajor): void {
  const learner = useLearner()
  const { isLogin, uid } = useSession()
  if (!isLogin) return
  learner.setUntoldMajor(majorIdOf(major))
  told = told.then(async () => {
    if (!isCurrentMajor(major)) return
    const { code } = await updateMemberMajor({ userId: uid, majorId: major.value }, { quiet: true, memberId: uid })
    if (code === 200 && isCurrentMajor(major)) learner.setUntoldMajor('')
  })
}

/** A choice of which the service hasn't heard, for want of a network, is told again. */
export function tellUntoldMajor(): void {
  const { untoldMajor, curMajor } = useLearner()
  if (untoldMajor && curMajor.value) tellMajor(curMajor as FavorMajor)
}

/** The major is the current one from here on. The service hears of it first: a reload meanwhile doesn't undo the choice. */
export async function changeMajor(major: FavorMajor): Promise<void> {
  setCurrentMajor(major)
  tellMajor(major)
  if (major.specialtyId) await loadSpecialtySubjects(major)
  await Promise.all([getSubject(), getExamMenu()])
}
