/*
 * Lists the papers of one kind in a subject, narrowed by year and type of questions, and opens the
 * one that is tapped. The subject, kind and major form the base of both requests, for papers and
 * for years; the two filters are added for the papers alone. Opening goes through the paper lock
 * first, whose membership is handed on to the page.
 */
import { computed, ref } from 'vue'
import { endpoint, type Flags, type Params } from '@/calls'
import { usePager, useRows } from '@/page'
import { usePage } from '@/runtime'
import { useLearner } from '@/store/learner'
import { useSession } from '@/store/session'
import { givenIn } from '@/utils/given'
import type { Id } from '@/utils/ids'
import { ANSWERS_SAVED } from './kept-answers'
import { usePaperLock } from './paper-lock'
import { paperApi, paperRow, type PaperRow } from './papers'
import { selfStudyVersion } from './subject-version'
import type { PracticeSubject } from './subjects'

/** No filter, as the panel calls it. */
const ALL = '全部'

/** Of a self-study specialty, whose subjects have versions. */
const getZkPaperList = endpoint<PaperRow[]>('GET', '/api-pro/exam/paper/zk/getPaperList', { reads: paperRow })

function getPapers({ subjectId, ...filter }: Params, flags?: Flags): Promise<PaperRow[]> {
  // Read at each request, so a membership that has changed since counts from the next one on.
  const params = { ...filter, vipId: useSession().examAuthInfo.vipId }
  const subjectVersionId = selfStudyVersion(subjectId as Id)
  if (!subjectVersionId) return paperApi.getPaperList({ subjectId, ...params }, flags)
  // The version takes the place of `subjectId`, which is left out here.
  return getZkPaperList({ regionCategoryId: useLearner().zkMajorData.majorId, subjectVersionId, ...params }, flags)
}

/** The papers of one kind in a subject, by year. */
export function usePaperCatalogue(paperType: () => number, subject: PracticeSubject) {
  const page = usePage<{ componentSpecialtyId: string; isFromCourseInfo: string }>()
  const { componentSpecialtyId: majorId, isFromCourseInfo } = givenIn(page.query)
  const isFromPackage = isFromCourseInfo === '1'
  const lock = usePaperLock({ isFromPackage, majorId })

  const year = ref(ALL)
  /** The index of the chosen type of questions. */
  const type = ref(0)
  // Who comes back sees all papers again.
  page.onShow(() => (year.value = ALL))

  const about = (): Params | undefined => (subject.value ? { subjectId: subject.value, paperType: paperType(), majorId } : undefined)
  // Both filters are left undefined when they stand at "all": type 0 becomes undefined through
  // `||`, type 2 is sent as 2.
  const papers = usePager(getPapers, () => about() && { ...about(), year: year.value === ALL ? undefined : year.value, isOriginal: type.value || undefined }, {
    renewedBy: [ANSWERS_SAVED],
  })
  const years = useRows(paperApi.getPaperYearList, about)

  async function open(paper: PaperRow): Promise<void> {
    // By now the lock has already led the learner to the login, the membership notice or the
    // course.
    if (!(await lock.opens(paper, subject.value))) return
    // Tells only whether a type is chosen: type 2 gives `isOriginal` 2 and `filterType` 1, type 0
    // gives 0 and ''.
    const filterType = type.value ? 1 : ''
    await page.open('/packages/exam/examInfo/examInfo', {
      type: 0,
      id: paper.id,
      isOriginal: type.value,
      filterType,
      isFromCourseInfo: isFromPackage ? 1 : 0,
      componentSpecialtyId: majorId,
    })
  }

  return {
    papers,
    year,
    type,
    selectData: computed(() => ({ typeList: [ALL], yearList: [ALL, ...years.rows.map(String)] })),
    isFromPackage,
    membership: lock.membership,
    open,
  }
}
