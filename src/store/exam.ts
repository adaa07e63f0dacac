import { computed } from 'vue'
import { sameId, type Id } from '@/utils/ids'
import { listedIn } from '@/utils/lists'
import { rowsIn } from '@/utils/records'
import { kept, useFields } from './fields'
import type { FavorMajor, Major, MajorCategory, UserInfo } from './records'

/** The id that an exam has as the current one: a self-study specialty goes by its `specialtyId`. */
export const majorIdOf = ({ specialtyId, value }: FavorMajor): Id => specialtyId || value

/** Where a self-study specialty is studied. */
export const provinceOf = ({ ancestors }: Partial<FavorMajor>): Id | undefined => listedIn(ancestors)[2]

/** A specialty has two ids, and a record of its own beside them. */
export function examOf({ majorId, majorObject }: UserInfo): FavorMajor | undefined {
  const { specialtyId, majorId: value, majorName = '', ancestors } = majorObject ?? {}
  if (specialtyId && value) return { value, label: majorName, majorId: value, majorName, specialtyId, ancestors }
  return majorId ? { value: majorId, label: majorName } : undefined
}

const isSame = (one?: FavorMajor, other?: FavorMajor): boolean => sameId(one?.value, other?.value) && sameId(one?.specialtyId, other?.specialtyId)

/**
 * The exam that the learner prepares for. They choose it themselves, or a link, their record or the school's majors propose one:
 * that becomes the current one once it is known by more than its id. Until then the former one stays.
 */
export function useExam() {
  const { setIsZk, setCurMajorId, setZkMajorData, setLinkedMajor, setIsStopgap, setMemberExam, setIsMemberDue, reread, ...fields } = useFields({
    /** The school's majors, by category. */
    majorDicts: kept<MajorCategory[]>([]),
    isHasZk: kept(false),
    favorMajors: kept<FavorMajor[]>([]),
    curMajorId: kept<Id | null>(''),
    /** It is a self-study specialty, held in `zkMajorData`. */
    isZk: kept(false),
    zkMajorData: kept<Partial<FavorMajor>>({}),
    /** Chosen on this phone, and not yet known to the service. */
    untoldMajor: kept<Id>(''),
    /** There was none, so that the learner had to choose: whoever signs in goes on with their own. */
    isStopgap: kept(false),
    /** What a link asks for, until the learner chooses or somebody else signs in. It is kept for a reload before the school's majors are there. */
    linkedMajor: kept<Id>(''),
    /** The member's own as the service has it, and whether that is news which hasn't been followed yet. */
    memberExam: kept<FavorMajor | undefined>(undefined),
    isMemberDue: kept(false),
  })
  const { majorDicts, favorMajors, curMajorId, isZk, zkMajorData, untoldMajor, isStopgap, linkedMajor, memberExam, isMemberDue } = fields

  /** The only place that writes these three. */
  function prepareFor(exam?: FavorMajor): void {
    if (!exam) setIsStopgap(true)
    setCurMajorId(exam ? majorIdOf(exam) : null)
    setIsZk(Boolean(exam?.specialtyId))
    setZkMajorData(exam?.specialtyId ? exam : {})
  }

  /** The majors to find courses by. The tree doesn't tell the province of a specialty, by which those of one name differ: only the learner's own is among them. */
  const industries = computed(() =>
    majorDicts.value.map((category): MajorCategory => {
      if (category.code !== 'zk') return category
      return { ...category, children: isZk.value ? [{ ...(zkMajorData.value as FavorMajor), value: curMajorId.value! }] : [] }
    }),
  )
  const majorList = computed<Major[]>(() => industries.value.flatMap(({ children }) => children ?? []))
  const curMajor = computed<Partial<FavorMajor>>(() =>
    isZk.value ? zkMajorData.value : (majorList.value.findLast(({ value }) => sameId(value, curMajorId.value)) ?? {}),
  )
  const isCurrent = (exam: FavorMajor): boolean =>
    sameId(majorIdOf(exam), curMajorId.value) && (isZk.value ? isSame(exam, zkMajorData.value as FavorMajor) : !exam.specialtyId)

  const hasMajors = (): boolean => Boolean(majorDicts.value[0]?.children?.length)
  if (hasMajors()) setLinkedMajor('')
  /** The school has something to prepare for. Years of public courses lead to courses, and specialties are listed by province. */
  const hasExams = computed(() => majorDicts.value.some(({ code, children }) => code === 'zk' || (code !== 'gx' && children?.length)))

  /** The specialties of which there is a record. */
  const specialties = (): FavorMajor[] =>
    [zkMajorData.value as FavorMajor, memberExam.value, ...favorMajors.value].flatMap((exam) => (exam?.specialtyId ? [exam] : []))

  /** A major is known by the school's tree, a specialty by whoever has a record of it: `own`, to begin with. */
  function find(id?: Id | null, own?: FavorMajor): FavorMajor | undefined {
    const isIt = ({ value }: Major): boolean => sameId(value, id)
    const home = id ? majorDicts.value.findLast(({ code, children }) => code !== 'gx' && children?.some(isIt)) : undefined
    if (home?.code !== 'zk') return home?.children?.findLast(isIt)
    return (own ? [own, ...specialties()] : specialties()).find(({ majorId, specialtyId }) => majorId && sameId(specialtyId, id))
  }

  /** Of a learner whose exam isn't taught here: the first of their intentions that is, else of the school's majors; none where they have to choose for themselves. */
  function firstMajor(): FavorMajor | undefined {
    const [intended] = favorMajors.value.flatMap((major) => find(majorIdOf(major), major) ?? [])
    if (intended) return intended
    const category = majorDicts.value.slice(0, 2).find(({ code }) => code !== 'gx')
    return category?.code === 'zk' ? undefined : category?.children?.[0]
  }

  /** Whatever arrives may tell more of what was proposed. */
  function settle(): void {
    if (!hasMajors()) return
    const own = memberExam.value
    const ownFound = own && find(majorIdOf(own), own)
    const next = find(linkedMajor.value) ?? (isMemberDue.value ? ownFound : undefined) ?? find(curMajorId.value) ?? ownFound ?? firstMajor()
    if (ownFound) setIsMemberDue(false)
    if (!next || !isCurrent(next)) prepareFor(next)
  }

  function setMajorDicts(tree: MajorCategory[] | null = []): void {
    const filled = (rowsIn(tree) ?? []).map((category) => ({
      ...category,
      children: rowsIn(category.children)?.map((major) => ({ ...major, children: rowsIn(major.children) ?? [] })),
    }))
    fields.setMajorDicts(filled)
    fields.setIsHasZk(filled.some(({ code }) => code === 'zk'))
    settle()
  }

  /** The service may tell no more of a specialty than its id and name. */
  function setFavorMajors(majors: FavorMajor[]): void {
    const known = specialties()
    const complete = (major: FavorMajor): FavorMajor => {
      const record = major.specialtyId ? undefined : known.find(({ value }) => sameId(value, major.value))
      return record ? { ...record, memberId: major.memberId, isUntold: major.isUntold } : major
    }
    fields.setFavorMajors(majors.map(complete))
    settle()
  }

  /** A link names an exam by its id alone. */
  function followLink(id: Id): void {
    setLinkedMajor(id)
    settle()
  }

  /** The member's record has arrived: what they have chosen elsewhere is news, but doesn't undo what they have just chosen here. */
  function followMember(member: UserInfo, isAnother: boolean): void {
    const own = examOf(member)
    if (isAnother && own && isStopgap.value) fields.setUntoldMajor('')
    const isChosenHere = untoldMajor.value && sameId(untoldMajor.value, curMajorId.value)
    if (isAnother || !isSame(own, memberExam.value)) {
      setMemberExam(own)
      setIsMemberDue(Boolean(own) && !isChosenHere)
    }
    if (isAnother) {
      setLinkedMajor('')
      setIsStopgap(false)
      // What a guest has picked becomes theirs.
      const { userId = '' } = member
      const picked = favorMajors.value.filter(({ memberId }) => !memberId || sameId(memberId, userId))
      fields.setFavorMajors(picked.map((major) => ({ ...major, memberId: userId, isUntold: major.isUntold || !major.memberId })))
    }
    settle()
  }

  /** The learner chooses for themselves. */
  function choose(exam: FavorMajor): void {
    setLinkedMajor('')
    setIsMemberDue(false)
    if (curMajorId.value && !isCurrent(exam)) setIsStopgap(false)
    fields.setUntoldMajor(majorIdOf(exam))
    if (!isCurrent(exam)) prepareFor(exam)
  }

  /** The service has heard of their choice: whatever else it names from now on was chosen elsewhere. What was asked for before shows by the object being a new one. */
  function followTold(exam: FavorMajor): void {
    setMemberExam({ ...exam })
    if (isCurrent(exam)) fields.setUntoldMajor('')
  }

  /** The years of public courses, at a school that has nothing else. */
  const onlyYears = computed(() => (hasExams.value ? undefined : majorDicts.value.find(({ children }) => children?.length)))

  return {
    ...fields,
    reread,
    industries,
    majorList,
    curMajor,
    curMajorName: computed(() => curMajor.value.label ?? onlyYears.value?.label ?? '请选择专业'),
    /** Where the learner sits self-study exams: the current one, else the one that they have chosen last. */
    province: computed(() => provinceOf([zkMajorData.value, ...favorMajors.value].find(({ specialtyId }) => specialtyId) ?? {})),
    hasExams,
    onlyYears,
    /** None of the school's exams is the current one. */
    needsMajor: computed(() => hasExams.value && !curMajor.value.value),
    isCurrent,
    setMajorDicts,
    setFavorMajors,
    followLink,
    followMember,
    choose,
    followTold,
    /** The learner has to choose anew. */
    forgetExam: (): void => prepareFor(),
    /** Its subjects have arrived. */
    describe: (specialty: FavorMajor): void => void (isCurrent(specialty) && prepareFor(specialty)),
  }
}
