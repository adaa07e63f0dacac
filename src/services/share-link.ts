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

/** What the `scene` of a scanned code holds: which product or activity it opens, and whose code it was. */
export const readScene = (scene: string): { id?: string; spread?: string } => toAddress(`?${scene}`).query
