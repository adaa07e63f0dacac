/*
 * Builds the list of attempts from the query its page was opened with, and hands it back with the
 * filters that steer it. The query gives the first kind and subject; the pager's parameters are
 * worked out from the current value of both, so a later choice changes what is asked for. For a
 * row of the list, `pageOf` decides between going on with the answers and the report.
 */
import { reactive } from 'vue'
import { keptChoice, usePager, type Target } from '@/page'
import { usePage } from '@/runtime'
import { useSubjectFilter } from '@/services/school/subject-filter'
import { useLearner } from '@/store/learner'
import { givenIn } from '@/utils/given'
import { sameId, type Id } from '@/utils/ids'
import { ANSWERS_SAVED } from './kept-answers'
import { PAPER_TYPE } from './paper-types'
import { paperApi, type ExamRecord } from './papers'
import { answeringPage } from './start'

interface RecordsQuery {
  /** The kind that shows first. */
  titleType: string
  curSubjectId: string
  curSubjectName: string
  componentSpecialtyId: string
  isFromCourseInfo: string
}

/** The learner's attempts, the newest first. `kind`: of which kind to begin with; 0 is all. `isEnded`: only those handed in. */
export function usePracticeRecords({ kind: first = 0, isEnded = false }: { kind?: number; isEnded?: boolean } = {}) {
  const page = usePage<RecordsQuery>()
  const { titleType, curSubjectId, curSubjectName, componentSpecialtyId: majorId, isFromCourseInfo } = givenIn(page.query)

  const learner = useLearner()
  // A `titleType` of "3" gives 3 to begin with; a missing, zero or non-numeric one falls back to
  // `first`.
  const kind = keptChoice('kind', Number(titleType) || first)
  const nameOf = (id: Id): string => learner.majorList.flatMap(({ children = [] }) => children).find(({ value }) => sameId(value, id))?.label ?? ''
  // A name in the query wins; the majors are searched only without one, and an id they don't hold
  // gets an empty label.
  const subject = useSubjectFilter(curSubjectId ? { value: curSubjectId, label: curSubjectName ?? nameOf(curSubjectId) } : undefined)
  // Kind 0 turns into undefined here, because it means all and is no paper type.
  const records = usePager(paperApi.getExamHis, () => ({ majorId, paperType: kind.value || undefined, isEnd: isEnded ? 1 : undefined, ...subject.params }), {
    renewedBy: [ANSWERS_SAVED],
  })

  /** Where it goes on, or how it went. */
  function pageOf(record: ExamRecord): Target {
    const { answerId, paperType, examType, isOriginal, subjectId, isEnd } = record
    // Only the number 1 leads to a report; a missing `isEnd` counts as still under way.
    if (isEnd !== 1) return answeringPage(record, { isOriginal, subjectId, isFromCourseInfo })
    return {
      to: paperType === PAPER_TYPE.assessment ? '/packages/exam/evaluating/report/report' : '/packages/exam/report/report',
      query: { logId: answerId, examType: examType === 1 ? 'exam' : 'test', paperType, isFromCourseInfo },
    }
  }

  return reactive({ kind, subject, isFixed: isFromCourseInfo === '1', records, pageOf })
}
