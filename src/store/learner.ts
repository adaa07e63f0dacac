import { defineStore } from 'pinia'
import { computed } from 'vue'
import { config } from '@/config'
import { navigation, storage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import { field, kept, useFields } from './fields'
import type { Area, FavorMajor, IconItem, Major, MajorCategory, RecordInfo, Subject, UserInfo, ZkSpecialty } from './records'

const CHOOSER = '/packages/course/views/majors/newMajors'
const HOME = '/views/homes/home/home'

const shortcuts: [label: string, picture: string][] = [
  ['免费领课', 'lingke'],
  ['考试动态', 'dongtai'],
  ['每日一练', 'meiri'],
  ['资料下载', 'ziliao'],
  ['专业师资', 'shizi'],
  ['我的课程', 'myCourse'],
  ['选课报名', 'xuanke'],
  ['题库', 'tiku'],
  ['面授讲座', 'mianshou'],
]

interface SubjectChoice {
  curMajorId: Id
  curSubjectId: Id
}

/**
 * Opens the chooser of exam intentions by itself: never on top of one that is already open, nor over the first-launch
 * guide, after which the home page asks.
 */
export function openMajorChooser(active: 1 | 2): void {
  const opened = navigation.pages().map((page) => page.path)
  const isGuided = opened.includes(HOME) && !storage.get('startFlag')
  if (!isGuided && !opened.includes(CHOOSER)) void navigation.open(CHOOSER, { active })
}

/** What the learner prepares for: majors, subjects, province. Every area reads it. */
export const useLearner = defineStore('learner', () => {
  const fields = useFields({
    majorDicts: kept<MajorCategory[]>([]),
    favorMajors: kept<FavorMajor[]>([]),
    curMajorId: kept<Id | null>(''),
    curMajorName: kept('请选择专业'),
    /** The current major is a self-study specialty, held in `zkMajorData`. */
    isZk: kept(false),
    isHasZk: kept(false),
    zkMajorData: kept<Partial<ZkSpecialty>>({}),
    adress: kept<Area | ''>(''),
    curSubjectList: kept<Subject[]>([]),
    curSubjectId: kept<Id | null>(''),
    curSubjectIdInfo: kept<SubjectChoice[]>([]),
    examMenuData: kept<Record<string, unknown>>({}),
    iconList: kept<IconItem[]>(shortcuts.map(([label, picture]) => ({ label, icon: `${config.imageUrl}/home/${picture}.svg` }))),
    recordInfo: field<RecordInfo | ''>(''),
    record: field(false),
    agreementCourseId: field<Id>(0),
    selectActive: field(1),
  })
  const { majorDicts, curMajorId, isZk, zkMajorData, curSubjectId, curSubjectIdInfo } = fields

  const majorList = computed<Major[]>(() => majorDicts.value.flatMap((category) => category.children ?? []))
  const curMajor = computed<Partial<FavorMajor>>(() =>
    isZk.value ? zkMajorData.value : (majorList.value.findLast((major) => sameId(major.value, curMajorId.value)) ?? {}),
  )
  const curSubject = computed<Partial<Subject>>(
    () => curMajor.value.children?.findLast((subject) => sameId(subject.value, curSubjectId.value)) ?? {},
  )

  const hasMajors = (): boolean => Boolean(majorDicts.value[0]?.children?.length)

  /** The major of a learner whose own isn't taught here; where there is none to fall back on, the learner chooses. */
  function fallBack(): Id | null | undefined {
    const [first, second] = majorDicts.value
    if (first?.code === 'zk') {
      openMajorChooser(2)
      return null
    }
    fields.setIsZk(false)
    const major = (first?.code === 'gx' ? second : first)?.children?.[0]
    if (!major) openMajorChooser(1)
    return major?.value
  }

  /** The school's major tree has arrived: the current major must be one of it. */
  function setMajorDicts(tree: MajorCategory[] | null = []): void {
    const filled = (tree ?? []).map((category) => ({
      ...category,
      children: category.children?.map((major) => ({ ...major, children: major.children ?? [] })),
    }))
    fields.setMajorDicts(filled)
    fields.setIsHasZk(filled.some((category) => category.code === 'zk'))
    if (!hasMajors()) return
    const home = filled.findLast((category) => category.children?.some((major) => sameId(major.value, curMajorId.value)))
    if (home) return fields.setIsZk(home.code === 'zk')
    const major = fallBack()
    if (major === undefined) curMajorId.value = null
    else fields.setCurMajorId(major)
  }

  /** A member has signed in or changed: their major becomes the current one. */
  function followMember({ majorId, majorObject }: UserInfo): void {
    if (hasMajors()) {
      if (majorId && majorList.value.some((major) => sameId(major.value, majorId))) {
        curMajorId.value = majorId
        fields.setIsZk(Boolean(majorObject?.specialtyId))
      } else {
        const major = fallBack()
        if (major !== undefined) curMajorId.value = major
      }
    }
    fields.setCurMajorId(curMajorId.value)
  }

  /** Remembers the subject last chosen for each major. */
  function setCurSubjectIdInfo(choice: SubjectChoice): void {
    const others = curSubjectIdInfo.value.filter((known) => !sameId(known.curMajorId, choice.curMajorId))
    fields.setCurSubjectIdInfo([...others, choice])
  }

  /** Puts the last played lesson on its card. The copy on the phone tells a later start whether it is a new one. */
  function setRecord(lesson: RecordInfo): void {
    fields.setRecordInfo(lesson)
    fields.setRecord(true)
    storage.set('recordInfo', lesson)
  }

  function clearRecord(): void {
    fields.setRecordInfo('')
    fields.setRecord(false)
    storage.set('recordInfo', '')
  }

  return {
    ...fields,
    majorList,
    curMajor,
    curSubject,
    setMajorDicts,
    followMember,
    setCurSubjectIdInfo,
    setRecord,
    clearRecord,
    closeRecord: () => fields.setRecord(false),
  }
})
