import { config } from '@/config'
import { events, httpRequest, log, storage, tabBar, userAgent } from '@/runtime'
import { useLearner } from '@/store/learner'
import type { MajorCategory, OrgInfo, ShareInfo } from '@/store/records'
import { GENERIC_SCHOOL, useSchool } from '@/store/school'
import { useScreen } from '@/store/screen'
import { sameId, type Id } from '@/utils/ids'
import { callGate } from './gate'
import type { Params, Reply } from './request'
import { requestShop } from './request-shop'
import { getServerUrl } from './server'

/** A school's settings with its major tree. */
interface SchoolAnswer {
  orgConfig: OrgInfo
  orgDeptId: Id
  childOrgId?: Id | null
  majors?: MajorCategory[]
  /** The years that stand below every category of public courses. */
  zjAllYears?: string[]
}

function withYears(majors: MajorCategory[] = [], years: string[] = []): MajorCategory[] {
  const children = years.map((year) => ({ value: Number(year), label: year }))
  return majors.map((category) => (category.code === 'gx' ? { ...category, children } : category))
}

async function applyVideoAccounts({ ccLeaderAppId, ccOrgAppId, quoteId }: OrgInfo): Promise<void> {
  try {
    const { decryptAes } = await import('@/runtime/ciphers')
    const decrypt = (text?: string): string => (text ? decryptAes(text, config.aes, config.aes) : '')
    const [ccLeaderSecret = null, ccOrgSecret = null] = JSON.parse(decrypt(quoteId) || '[]') as string[]
    const accounts = { ccLeaderAppId: decrypt(ccLeaderAppId), ccLeaderSecret, ccOrgAppId: decrypt(ccOrgAppId), ccOrgSecret }
    const school = useSchool()
    if (accounts.ccOrgAppId === school.ccPlay.ccOrgAppId) return
    school.setCCPlay(accounts)
    events.emit('ccPlayUpdate')
  } catch (error) {
    log.error('video accounts', error)
  }
}

async function loadShare(): Promise<void> {
  try {
    const { data } = await requestShop.get<Partial<ShareInfo>>('share')
    useSchool().setShare(data)
  } catch {
    // Without the school's own settings its name is shared.
  }
}

/** The one place where a school's answer becomes the app's school. */
function applySchool({ orgConfig, orgDeptId, childOrgId, majors, zjAllYears }: SchoolAnswer): void {
  const school = useSchool()
  void applyVideoAccounts(orgConfig)
  school.setOrgDeptId(orgDeptId)
  school.setChildOrgId(childOrgId ?? '')
  useLearner().setMajorDicts(withYears(majors, zjAllYears))
  school.setOrgInfo(orgConfig)
  void loadShare()
}

async function fetchSchool(path: string, data: Params): Promise<Reply<SchoolAnswer> | null> {
  const answer = await httpRequest<Reply<SchoolAnswer>>({ url: getServerUrl() + path, data }).catch(() => null)
  return answer && (answer.body ?? {})
}

interface SchoolChoice {
  orgDeptId: Id
  childOrgId?: Id | null
}

/** A branch goes before its head. */
const served = ({ orgDeptId, childOrgId }: SchoolChoice = useSchool()): Id => childOrgId || orgDeptId

function whoAsks(school: SchoolChoice = useSchool()): Params {
  return {
    orgDeptId: served(school),
    deviceId: useScreen().systemInfo.deviceId,
    userAgent: userAgent(),
    childOrgId: school.childOrgId || '',
  }
}

/**
 * Loads a school, with other calls waiting, and answers the service's code; undefined when the service itself didn't
 * answer, or only after the app had changed to another school.
 */
async function loadSchool(path: string, data: Params, applied?: (answer: SchoolAnswer) => void): Promise<Reply['code']> {
  const before = served()
  return callGate.during(async () => {
    const body = await fetchSchool(path, data)
    if (!sameId(before, served())) return undefined
    if (body?.code === 200) {
      applySchool(body.data)
      applied?.(body.data)
      const school = useSchool()
      if (school.childOrgId) school.setLockOrgId(body.data.orgDeptId)
    }
    return body?.code
  })
}

/** In review mode a school hides what is for sale, for exactly the version that is being reviewed. */
function applyReviewMode({ orgConfig, orgDeptId }: SchoolAnswer): void {
  const reviewed = orgConfig.isOrgShow === '0' && sameId(orgConfig.version, useScreen().systemInfo.appVersionCode)
  useSchool().setIsAuditHide(reviewed ? 1 : 0)
  if (reviewed) tabBar.visible ||= Boolean(storage.get('startFlag'))
  else if (sameId(orgDeptId, GENERIC_SCHOOL)) tabBar.visible = false
}

/** Loads the settings of the current school, or changes to another when the service knows it. */
export function getOrgInfo(another?: Id): Promise<Reply['code']> {
  const data = { ...whoAsks(another ? { orgDeptId: another } : undefined), siteType: useSchool().siteType }
  return loadSchool('/api-pro/school/org/getOrgInfo', data, applyReviewMode)
}

/** Changes to the school of that name. */
export const getOrgName = (name: string): Promise<Reply['code']> =>
  loadSchool(`/api-pro/school/org/getOrgInfoByName?orgName=${encodeURIComponent(name)}`, whoAsks())

/** Follows a member who has signed in at another school. */
export async function switchSchool(orgDeptId: Id): Promise<void> {
  const body = await fetchSchool('/api-pro/school/org/getOrgInfo', { orgDeptId, siteType: useSchool().siteType })
  if (!body?.data) return
  applySchool(body.data)
  if (sameId(body.data.orgDeptId, GENERIC_SCHOOL)) return
  useSchool().setLockOrgId(body.data.orgDeptId)
  tabBar.visible = true
}
