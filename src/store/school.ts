import { defineStore } from 'pinia'
import { config } from '@/config'
import type { Id } from '@/utils/ids'
import { field, kept, useFields } from './fields'
import { useLearner } from './learner'
import type { CcPlay, OrgInfo, ShareInfo } from './records'

/** The platform's generic school, shown until the learner has found their own. */
export const GENERIC_SCHOOL = 200

/** The school that the app serves, and its settings. */
export const useSchool = defineStore('school', () => {
  const fields = useFields({
    orgDeptId: kept<Id>(''),
    /** The school that the app stays with. */
    lockOrgId: kept<Id>(''),
    /** A branch school chosen at login; its settings are preferred. */
    childOrgId: kept<Id | null>(''),
    orgInfo: field<OrgInfo>({}),
    siteType: field(config.siteType),
    /** 1 in review mode, and until the school's settings have arrived: pages then hide what is for sale. */
    isAuditHide: field(1),
    ccPlay: field<CcPlay>({ ccLeaderAppId: '', ccLeaderSecret: '', ccOrgAppId: '', ccOrgSecret: '' }),
    share: field<ShareInfo>({ title: ' ', imageUrl: '', path: 'views/homes/home/home', orgDeptId: 0 }),
  })
  const { orgDeptId, orgInfo, share } = fields

  /** What is shared leads to the home page of this school and major. */
  function setShareTitle(title = ''): void {
    const path = `/views/homes/home/home?orgDeptId=${orgDeptId.value}&curMajorId=${useLearner().curMajorId || ''}`
    fields.setShare({ ...share.value, title, path, orgDeptId: orgInfo.value.orgDeptId ?? '' })
  }

  function setOrgInfo(settings: OrgInfo): void {
    const logo = `${config.imageUrl}/pc/static/images/images/logo/logo.png`
    fields.setOrgInfo({ ...settings, school_color_logo: settings.school_color_logo || logo })
    setShareTitle(settings.schoolShareDesc || settings.deptName)
  }

  /** The school's own share settings go over what was there. */
  function setShare(settings: Partial<ShareInfo> & { img?: string }): void {
    fields.setShare({ ...share.value, imageUrl: settings.img ?? '', orgDeptId: orgDeptId.value, ...settings })
  }

  return { ...fields, setCCPlay: fields.setCcPlay, setOrgInfo, setShare, setShareTitle }
})
