import { config } from '@/config'
import { browserAddress, encodeQuery, toAddress, type PagePath, type QueryInput, type ShareCard } from '@/runtime'
import { getQrcode } from '@/services/shop/page-codes'
import { useLearner } from '@/store/learner'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import type { Id } from '@/utils/ids'

/**
 * The link under which a page of the app, given with its query, opens on the school's web site. Whoever comes by it belongs
 * to the member who shared it, and the points task with which that member has opened the page stays theirs.
 */
export function SchoolShareLink(page: string, scheme?: 'http' | 'https'): string {
  const { path, query } = toAddress(page)
  return siteAddress(toAddress(path, { ...query, taskId: undefined, spread: useSession().uid, orgDeptId: useSchool().orgDeptId }).full, scheme)
}

/** The same without the member's name. The page of a school without a web site opens where the app itself does. */
export function siteAddress(full: string, scheme: 'http' | 'https' = 'http'): string {
  const { school_domain_name: domain } = useSchool().orgInfo
  return domain ? `${scheme}://${domain}/mobile${full}` : browserAddress(full)
}

/** The page of a course, with the class that shows now. */
export function courseLink(page: string, id: Id): string {
  const { path, query } = toAddress(page)
  return SchoolShareLink(toAddress(path, { ...query, id }).full)
}

/** A page without the leading "/", as codes name it. */
export type CodePath = PagePath extends `/${infer Path}` ? Path : never

/**
 * The picture of a code that opens the page of a product or course. Whoever comes by it belongs to the member who shows it.
 * It takes a while, and rejects with the shop's reason.
 */
export async function pageCode(path: CodePath, id: Id): Promise<string> {
  const { orgInfo, orgDeptId } = useSchool()
  const { code } = await getQrcode({ appId: orgInfo.wx_routine_appid, routineCode: 'wx_routine', pid: useSession().uid, id, path, orgDeptId })
  return code
}

/** Of what is shared without a picture of its own. */
export const defaultPicture = `${config.imageUrl}/distribution/share.png`

/** A page with this query as a card in a chat. It opens at this school. */
export function pageCard(title: string, page: PagePath, own: QueryInput): ShareCard {
  const { orgDeptId, share } = useSchool()
  const query = { ...own, orgDeptId }
  return { title, imageUrl: share.imageUrl || defaultPicture, path: toAddress(page, query).full, query: encodeQuery(query) }
}

interface SharedCourse {
  courseId: Id
  courseName: string
  picture: string
  goodsId?: Id
}

/** A course as a card in a chat. It opens at this school and with this exam. */
export function courseCard({ courseId: id, courseName: title, picture: imageUrl, goodsId }: SharedCourse): ShareCard {
  const shared = { orgDeptId: useSchool().orgDeptId, inviteeId: useSession().uid, id, goodsId: goodsId || undefined }
  const query = { ...shared, curMajorId: useLearner().curMajorId || '' }
  return { title, imageUrl, path: toAddress('/packages/course/views/courseInfo/courseInfo', query).full }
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
