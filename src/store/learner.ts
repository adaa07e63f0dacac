import { defineStore } from 'pinia'
import { computed } from 'vue'
import { storage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import { useExam } from './exam'
import { field, kept, useFields } from './fields'
import type { Area, IconItem, RecordInfo, Subject, UserInfo } from './records'

/** What the learner prepares for, and what belongs to it. Every area reads it. */
export const useLearner = defineStore('learner', () => {
  const exam = useExam()
  const { setRecordInfo, ...fields } = useFields({
    /** The province whose specialties they have looked at last; their own is `province`. */
    adress: kept<Area | ''>(''),
    curSubjectList: kept<Subject[]>([]),
    /** The major whose subjects these are. */
    subjectsOf: kept<Id | null>(''),
    examMenuData: kept<Record<string, unknown>>({}),
    /** The shortcuts that they have put on the home page; none of their own yet: undefined. */
    iconList: kept<IconItem[] | undefined>(undefined),
    /** What was watched last, while that is offered: see `services/learning/last-played`. */
    recordInfo: field<RecordInfo | undefined>(undefined),
    /** A points task: to open a course on the study tab. */
    taskId: field<Id | null>(null),
  })
  const { subjectsOf } = fields
  const { reread: rereadSubject, ...subject } = useFields({ curSubjectId: kept<Id | null>('') })
  const { curSubjectId } = subject

  function followMember(member: UserInfo, isAnother: boolean): void {
    if (isAnother) {
      fields.setTaskId(null)
      clearRecord()
    }
    exam.followMember(member, isAnother)
  }

  /** The subjects of a major, as the learner has set them. */
  function setSubjects(majorId: Id | null, subjects: Subject[]): void {
    fields.setSubjectsOf(majorId)
    fields.setCurSubjectList(subjects)
  }

  /** The copy on the phone tells a later start whether something else was watched. */
  function setRecord(lesson?: RecordInfo): void {
    setRecordInfo(lesson)
    storage.set('recordInfo', lesson ?? '')
  }

  const clearRecord = (): void => setRecord()

  return {
    ...fields,
    ...subject,
    ...exam,
    /** Each tab goes on with its own subject, for which it may hold a half-filled form, until the exam is another one. */
    reread(): void {
      const former = exam.curMajorId.value
      exam.reread()
      fields.reread()
      if (!sameId(former, exam.curMajorId.value)) rereadSubject()
    },
    /** Where self-study courses are theirs: some are sold by region. */
    studyArea: computed<Area | undefined>(() => {
      const [value, adress] = [exam.province.value, fields.adress.value]
      return exam.isZk.value && value ? { value, label: adress && sameId(adress.value, value) ? adress.label : '' } : undefined
    }),
    curSubject: computed<Partial<Subject>>(() => exam.curMajor.value.children?.findLast(({ value }) => sameId(value, curSubjectId.value)) ?? {}),
    followMember,
    setSubjects,
    /** The subjects of the current exam have arrived. */
    hasSubjects: computed(() => sameId(subjectsOf.value, exam.curMajorId.value) && (!exam.isZk.value || exam.curMajor.value.children !== undefined)),
    setRecord,
    clearRecord,
    closeRecord: () => setRecordInfo(undefined),
  }
})
