import { computed, ref, watch } from 'vue'
import { tell } from '@/calls'
import { giveBack, keptChoice, useAction } from '@/page'
import { registerModuleCustom, toast, usePage } from '@/runtime'
import { filterFavorMajors, intentionsIn, isUnplaced } from '@/services/school/intentions'
import { changeMajor } from '@/services/school/majors'
import { editIntentions, pickIntention, without } from '@/services/school/picked-intentions'
import { useLearner } from '@/store/learner'
import type { FavorMajor } from '@/store/records'
import { sameId, type Id } from '@/utils/ids'
import { recordOf, useSpecialties } from './specialties'

/** The page's tabs. */
export const ORDINARY = 1
export const SELF_STUDY = 2

/**
 * The learner's exam intentions. While none is stored (first use) picks are only ticks, until they are saved together;
 * later each pick makes its major the current one at once.
 */
export const useMajorsModule = registerModuleCustom(() => {
  const page = usePage<{ active: string }>()
  const learner = useLearner()

  /** The intentions shown, or ticked. */
  const favorArr = keptChoice<FavorMajor[]>('intentions', [])
  const isEdit = ref(false)
  const isTicking = ref(false)
  /** Who has ticked something goes on with that, though their list comes meanwhile. */
  const isFirstUse = computed(() => !learner.favorMajors.length || isTicking.value)

  const curMajorDicts = computed(() => learner.majorDicts.filter(({ code }) => code !== 'zk'))
  /** The one kind of exam that the school offers, if it isn't both. */
  const onlyKind = computed(() => {
    if (learner.isHasZk) return curMajorDicts.value.length ? undefined : SELF_STUDY
    return curMajorDicts.value.length ? ORDINARY : undefined
  })
  const tab = keptChoice('tab', Number(page.query.active) || ORDINARY)
  const active = computed(() => onlyKind.value ?? tab.value)

  /** Where the learner looks; their own until its name is known. */
  const province = (): Id => (learner.adress ? learner.adress.value : learner.province) || ''
  // It opens with the learner's own province.
  if (!page.wasOpen && learner.province && !sameId(province(), learner.province)) learner.setAdress('')
  const specialties = useSpecialties()
  /** The province that the learner went to change, until something is picked. */
  let formerProvince: Id | undefined

  function selectArea(): void {
    formerProvince ??= province()
    void page.open('/packages/course/views/majors/area/area')
  }

  /** Ticks of the first use stay as well, but for those that the lists no longer show. */
  function showIntentions(): void {
    filterFavorMajors()
    favorArr.value = intentionsIn(province(), learner.majorDicts, isFirstUse.value ? favorArr.value : learner.favorMajors)
  }
  // The member's intentions, or the school's majors, may arrive while the page is open.
  watch([isFirstUse, province], showIntentions)

  const isMajor = (major: FavorMajor): boolean => favorArr.value.some(({ value }) => sameId(value, major.value))

  const study = useAction(async (intention: FavorMajor) => {
    const major = isUnplaced(intention, learner.majorDicts) ? await recordOf(intention) : intention
    favorArr.value = [major, ...without(favorArr.value, major)]
    pickIntention(major)
    void changeMajor(major)
    await giveBack(page, 'subSelected', { type: 0, subjectId: major.value })
  })

  /** The years of public courses lead to courses; none of them is a major. */
  const isYear = ({ value }: FavorMajor): boolean =>
    learner.majorDicts.some(({ code, children }) => code === 'gx' && children?.some((year) => sameId(year.value, value)))

  function selectMajor(major: FavorMajor): void {
    if (isYear(major)) return
    formerProvince = undefined
    if (!isFirstUse.value) return void study(major)
    favorArr.value = isMajor(major) ? without(favorArr.value, major) : [...favorArr.value, major]
    isTicking.value = favorArr.value.length > 0
  }

  /** Ends the first use: the first major ticked becomes the current one. */
  const beginStudy = useAction(async () => {
    const [first] = favorArr.value
    if (!first) throw '请选择意向考试'
    const ticked = favorArr.value
    await editIntentions((known) => [...ticked, ...ticked.reduce(without, known)])
    void changeMajor(first)
    await page.switchTab('/views/homes/home/home')
  })

  function removeMajor(major: FavorMajor): void {
    favorArr.value = without(favorArr.value, major)
    if (favorArr.value.length <= 1) isEdit.value = false
    void editIntentions((known) => without(known, major)).catch((refusal: unknown) => {
      tell(refusal)
      showIntentions()
    })
  }

  function back(): void {
    const isSelfStudy = active.value === SELF_STUDY && learner.isZk
    const isChangeArea = formerProvince !== undefined && !sameId(formerProvince, province())
    if (!learner.hasExams) void page.back()
    else if (!learner.curMajorId) void toast('请选择专业')
    else if (isSelfStudy && isFirstUse.value && !favorArr.value.length) void toast('请选择意向考试')
    else if (isSelfStudy && isChangeArea) void toast('您已更换了地区，请重新选择专业')
    else void page.back()
  }

  return {
    ...specialties,
    favorArr,
    isEdit,
    isFirstUse,
    curMajorDicts,
    onlyKind,
    tab,
    active,
    selectArea,
    showIntentions,
    isMajor,
    selectMajor,
    beginStudy,
    removeMajor,
    back,
  }
})
