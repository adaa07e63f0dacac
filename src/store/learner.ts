import { defineStore } from 'pinia'
import { computed } from 'vue'
import { storage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import { field, kept, useFields } from './fields'
import type { Area, FavorMajor, IconItem, Major, MajorCategory, RecordInfo, Subject, UserInfo, ZkSpecialty } from './records'

interface SubjectChoice {
  curMajorId: Id
  curSubjectId: Id
}

/** What the learner prepares for: majors, subjects, province. Every area reads it. */
export const useLearner = defineStore('learner', () => {
  const { setRecordInfo, setRecord: setIsRecordShown, ...fields } = useFields({
    majorDicts: kept<MajorCategory[]>([]),
    favorMajors: kept<FavorMajor[]>([]),
    /** Chosen on this phone, and not yet known to the service. */
    untoldMajor: kept<Id>(''),
    /** The member's, by the last record of them: only another one is news. */
    memberMajor: kept<Id>(''),
    /** The exam that a link asks for, until the learner chooses one or somebody else signs in. */
    linkedMajor: field<Id>(''),
    curMajorId: kept<Id | null>(''),
    curMajorName: kept('请选择专业'),
    /** The current major is a self-study specialty, held in `zkMajorData`. */
    isZk: kept(false),
    isHasZk: kept(false),
    zkMajorData: kept<Partial<ZkSpecialty>>({}),
    adress: kept<Area | ''>(''),
    curSubjectList: kept<Subject[]>([]),
    /** The major whose subjects these are. */
    subjectsOf: kept<Id | null>(''),
    curSubjectId: kept<Id | null>(''),
    curSubjectIdInfo: kept<SubjectChoice[]>([]),
    examMenuData: kept<Record<string, unknown>>({}),
    /** The shortcuts that they have put on the home page; none of their own yet: undefined. */
    iconList: kept<IconItem[] | undefined>(undefined),
    /** What was watched last, and whether that is offered: see `services/last-played`. */
    recordInfo: field<RecordInfo | ''>(''),
    record: field(false),
    /** A points task: to open a course on the study tab. */
    taskId: field<Id | null>(null),
    selectActive: field(1),
  })
  const { majorDicts, curMajorId, isZk, zkMajorData, curSubjectId, curSubjectIdInfo, favorMajors, untoldMajor, memberMajor, linkedMajor, subjectsOf } = fields

  const majorList = computed<Major[]>(() => majorDicts.value.flatMap((category) => category.children ?? []))
  const curMajor = computed<Partial<FavorMajor>>(() =>
    isZk.value ? zkMajorData.value : (majorList.value.findLast((major) => sameId(major.value, curMajorId.value)) ?? {}),
  )
  const curSubject = computed<Partial<Subject>>(
    () => curMajor.value.children?.findLast((subject) => sameId(subject.value, curSubjectId.value)) ?? {},
  )

  const hasMajors = (): boolean => Boolean(majorDicts.value[0]?.children?.length)
  const isDescribed = (): boolean => Boolean(curMajorId.value) && sameId(zkMajorData.value.specialtyId, curMajorId.value)

  /** The major of a learner whose own isn't taught here; null where there is none to fall back on, so that they choose. */
  function fallBack(): Id | null {
    const [first, second] = majorDicts.value
    if (first?.code === 'zk') return null
    fields.setIsZk(false)
    return (first?.code === 'gx' ? second : first)?.children?.[0]?.value ?? null
  }

  /** The link's exam becomes the current one as soon as a school is there that teaches it. */
  function applyLink(): void {
    const id = linkedMajor.value
    const category = id && majorDicts.value.find(({ code, children }) => code !== 'gx' && children?.some(({ value }) => sameId(value, id)))
    if (!category) return
    fields.setCurMajorId(id)
    fields.setIsZk(category.code === 'zk')
  }

  /** A link names an exam by its id alone. */
  function followLink(id: Id): void {
    fields.setLinkedMajor(id)
    applyLink()
  }

  /** The school's major tree has arrived: the current major must be one of it. */
  function setMajorDicts(tree: MajorCategory[] | null = []): void {
    const filled = (rowsIn(tree) ?? []).map((category) => ({
      ...category,
      children: rowsIn(category.children)?.map((major) => ({ ...major, children: rowsIn(major.children) ?? [] })),
    }))
    fields.setMajorDicts(filled)
    fields.setIsHasZk(filled.some((category) => category.code === 'zk'))
    applyLink()
    if (!hasMajors()) return
    for (const own of [curMajorId.value, memberMajor.value]) {
      const home = own && filled.findLast((category) => category.children?.some((major) => sameId(major.value, own)))
      if (!home) continue
      fields.setCurMajorId(own)
      return fields.setIsZk(home.code === 'zk')
    }
    fields.setCurMajorId(fallBack())
  }

  /**
   * The member's record has arrived. A major that they have chosen elsewhere becomes the current one; an older record
   * doesn't undo what they chose here. Of another member nothing stays.
   */
  function followMember({ userId = '', majorId, majorObject }: UserInfo, isAnother: boolean): void {
    const isNews = isAnother || !sameId(majorId, memberMajor.value)
    fields.setMemberMajor(majorId ?? '')
    if (isAnother) {
      fields.setUntoldMajor('')
      fields.setLinkedMajor('')
      fields.setTaskId(null)
      clearRecord()
      // What a guest has picked becomes theirs.
      const own = favorMajors.value.filter(({ memberId }) => !memberId || sameId(memberId, userId))
      fields.setFavorMajors(own.map((major) => ({ ...major, memberId: userId })))
    }
    const isOwnChoice = [untoldMajor.value, linkedMajor.value].some((own) => own && sameId(own, curMajorId.value))
    if (!isNews || isOwnChoice || !hasMajors()) return
    if (majorId && majorList.value.some((major) => sameId(major.value, majorId))) {
      fields.setCurMajorId(majorId)
      fields.setIsZk(Boolean(majorObject?.specialtyId))
    } else fields.setCurMajorId(fallBack())
  }

  /** The subjects of a major, as the learner has set them. */
  function setSubjects(majorId: Id | null, subjects: Subject[]): void {
    fields.setSubjectsOf(majorId)
    fields.setCurSubjectList(subjects)
  }

  /** Remembers the subject last chosen for each major. */
  function setCurSubjectIdInfo(choice: SubjectChoice): void {
    const others = curSubjectIdInfo.value.filter((known) => !sameId(known.curMajorId, choice.curMajorId))
    fields.setCurSubjectIdInfo([...others, choice])
  }

  /** The copy on the phone tells a later start whether something else was watched. */
  function setRecord(lesson: RecordInfo | '', isShown = true): void {
    setRecordInfo(lesson)
    setIsRecordShown(isShown)
    storage.set('recordInfo', lesson)
  }

  const clearRecord = (): void => setRecord('', false)

  return {
    ...fields,
    majorList,
    /** Where a self-study specialty is studied: its courses are sold by region. */
    studyArea: computed(() => (isZk.value && fields.adress.value) || undefined),
    curMajor,
    curSubject,
    /** The school has majors, and none of them is the current one; nor is a specialty of which only the id is known. */
    needsMajor: computed(() => hasMajors() && !(isZk.value ? isDescribed() : curMajor.value.value)),
    followLink,
    setMajorDicts,
    followMember,
    setSubjects,
    /** The subjects of the current major have arrived. */
    hasSubjects: computed(() => sameId(subjectsOf.value, curMajorId.value)),
    setCurSubjectIdInfo,
    setRecord,
    closeRecord: () => setIsRecordShown(false),
    clearRecord,
  }
})
