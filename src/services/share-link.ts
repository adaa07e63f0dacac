import { toAddress } from '@/runtime'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'

/**
 * The link under which a page of the app, given with its query, opens on the school's web site. Whoever comes by it belongs
 * to the member who shared it.
 */
export function SchoolShareLink(page: string, scheme: 'http' | 'https' = 'http'): string {
  const { orgInfo, orgDeptId } = useSchool()
  const { full } = toAddress(page, { spread: useSession().uid, orgDeptId })
  return `${scheme}://${orgInfo.school_domain_name}/mobile${full}`
}

interface Shared {
  id?: string
  spread?: string
}

/**
 * Which product or activity a page was opened with, by a link or by the `scene` of a scanned code, and who has brought the
 * learner: whoever shares a scanned page on is named beside its scene.
 */
export const readShared = ({ scene = '', ...beside }: Shared & { scene?: string }): Shared => ({
  ...toAddress(`?${scene}`).query,
  ...beside,
})
