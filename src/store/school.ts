import { defineStore } from 'pinia'
import { computed } from 'vue'
import { config } from '@/config'
import { sameId, type Id } from '@/utils/ids'
import { field, kept, useFields } from './fields'
import { useLearner } from './learner'
import type { CcPlay, OrgInfo, ShareInfo } from './records'

/** The platform's generic school, shown until the learner has found their own. */
export const GENERIC_SCHOOL = 200

/** The school that the app serves, and its settings. */
export const useSchool = defineStore('school', () => {
  const { setCcPlay, setShareCard, ...fields } = useFields({
    orgDeptId: kept<Id>(''),
    /** The school that the app stays with. */
    lockOrgId: kept<Id>(''),
    /** A branch school chosen at login; its settings are preferred. */
    childOrgId: kept<Id | null>(''),
    /** The one that a member has left for a link's. */
    formerSchool: kept<{ id: Id; name: string } | undefined>(undefined),
    /** The school whose majors are stored on this phone. */
    majorsOf: kept<Id>(''),
    /** The school whose settings have arrived in this run. */
    settingsOf: field<Id>(''),
    /** Empty until the settings have arrived in this run. */
    orgInfo: field<OrgInfo>({}),
    /** 1 in review mode, and until the school's settings have arrived: pages then hide what is for sale. */
    isAuditHide: field(1),
    ccPlay: field<CcPlay>({ ccLeaderAppId: '', ccLeaderSecret: '', ccOrgAppId: '', ccOrgSecret: '' }),
    /** The school whose accounts in the video cloud have been read, as far as they can be. */
    accountsOf: field<Id>(''),
    /** Who they were, for a film that the next run begins before they have come. */
    lastAccounts: kept<{ orgDeptId: Id; ccLeaderAppId: string; ccOrgAppId: string } | undefined>(undefined),
    /** What the school wants shared. */
    shareCard: field<Partial<ShareInfo>>({ title: ' ', imageUrl: '' }),
  })
  const { orgDeptId, childOrgId, majorsOf, settingsOf, accountsOf, orgInfo, isAuditHide, ccPlay, shareCard } = fields

  /** A branch goes before its head. */
  const served = computed<Id>(() => childOrgId.value || orgDeptId.value)

  const setShareTitle = (title = ''): void => setShareCard({ ...shareCard.value, title })

  function setOrgInfo(settings: OrgInfo): void {
    const logo = `${config.imageUrl}/pc/static/images/images/logo/logo.png`
    fields.setOrgInfo({ ...settings, school_color_logo: settings.school_color_logo || logo })
    setShareTitle(settings.schoolShareDesc || settings.deptName)
  }

  const isOwn = (id: Id): boolean => Boolean(served.value) && sameId(id, served.value)

  /** What is shared leads to the home page of this school, with the exam that is current then. */
  const share = computed<ShareInfo>(() => ({
    title: '',
    imageUrl: '',
    orgDeptId: orgInfo.value.orgDeptId ?? orgDeptId.value,
    path: `/views/homes/home/home?orgDeptId=${orgDeptId.value}&curMajorId=${useLearner().curMajorId || ''}`,
    ...shareCard.value,
  }))

  const isLoaded = computed(() => isOwn(settingsOf.value))

  return {
    ...fields,
    served,
    /** Its majors are on this phone, from this run or an earlier one. */
    isKnown: computed(() => isOwn(majorsOf.value)),
    isLoaded,
    /** Surely in review mode. */
    isReviewed: computed(() => isLoaded.value && isAuditHide.value === 1),
    areAccountsRead: computed(() => isOwn(accountsOf.value)),
    /** The learner has no school yet: the home tab helps them find one. */
    hasNone: computed(() => sameId(orgDeptId.value, GENERIC_SCHOOL) && !isAuditHide.value),
    share,
    /** The same on the timeline, where a page opens itself with a query: at this school, and with what else it needs. */
    shareOf: (to: string, more = ''): ShareInfo => (to === 'chat' ? { ...share.value } : { ...share.value, query: `orgDeptId=${orgDeptId.value}${more}` }),
    setCCPlay: (accounts: Partial<CcPlay>): void => setCcPlay({ ...ccPlay.value, ...accounts }),
    setOrgInfo,
    setShareTitle,
    /** The school's own share settings go over what was there. */
    setShare: (settings: Partial<ShareInfo> & { img?: string }): void => setShareCard({ ...shareCard.value, imageUrl: settings.img ?? '', ...settings }),
  }
})
