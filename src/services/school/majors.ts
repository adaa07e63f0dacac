import { change, endpoint, orNothing, outcomeOf, type Flags, type Params } from '@/calls'
import { reasonOf } from '@/page'
import { examMenu } from '@/services/question/bank-tab'
import { useLearner } from '@/store/learner'
import type { FavorMajor, Subject } from '@/store/records'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { isRecord, rowsIn } from '@/utils/records'

/** A subject as the service lists it. */
export interface SubjectRecord {
  subjectId: Id
  subjectName: string
  abbrName?: string
  isShow?: number
}

/** Makes a major the member's current one at the service. */
export const updateMemberMajor = change('POST', '/api-pro/school/member/choseMajor', { repeats: true })
/** The subjects of a major as the member has set them. */
const getSubjectSettings = endpoint<SubjectRecord[]>('GET', '/api-pro/school/member/mySubject/setting')
/** Those that the member has courses for. */
export const getMySubject = endpoint<SubjectRecord[]>('GET', '/api-pro/school/member/getMySubject')
const zKGetZkSubject = endpoint<SubjectRecord[]>('GET', '/api-pro/school/org/zk/getZkSubject')

const toSubject = (row: SubjectRecord): Subject => ({ ...row, value: row.subjectId, label: row.abbrName || row.subjectName })

/** The same of any exam, such as that of a package. */
export const getSubjectsOf = async (params: Params, flags?: Flags): Promise<Subject[]> => (rowsIn(await getSubjectSettings(params, flags)) ?? []).map(toSubject)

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
    learner.followTold(exam)
  }
  told = told.then(tell).catch(orNothing)
}

/** The exam is the current one from here on. The service hears of it first: a reload meanwhile doesn't undo the choice. */
export async function changeMajor(exam: FavorMajor): Promise<void> {
  useLearner().choose(exam)
  tellUntoldMajor()
  await Promise.all([getSubject(), getExamMenu()])
}
