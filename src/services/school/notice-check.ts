import { orNothing, totalOf } from '@/calls'
import { config } from '@/config'
import { httpRequest } from '@/runtime'
import { getMyCourseList } from '@/services/learning/my-courses'
import { useScreen } from '@/store/screen'
import { useSession } from '@/store/session'

const access = { s: 'httpapi', appid: config.noticeAppId, appsecret: config.noticeAppSecret }

/** Warns a member who owns courses of fraudsters, until the notice service knows that they have read it. */
export async function getNotifyData(): Promise<void> {
  const { uid } = useSession()
  if (!(await totalOf(getMyCourseList)({ userId: uid }, { quiet: true }).catch(orNothing))) return
  const answer = await httpRequest<{ data?: unknown }>({ url: config.noticeUrl, data: { ...access, id: 9, uid } }).catch(() => null)
  if (answer?.status === 200 && !answer.body.data) useScreen().setNotifyModal(true)
}

/** "I have read it": told to the notice service, which decides whether the notice comes again. */
export async function acknowledgeNotice(): Promise<void> {
  const query = new URLSearchParams({ ...access, appid: String(access.appid), id: '8' })
  await httpRequest({
    url: `${config.noticeUrl}?${query}`,
    method: 'POST',
    header: { 'content-type': 'application/x-www-form-urlencoded' },
    data: { uid: useSession().uid },
  }).catch(() => null)
  useScreen().setNotifyModal(false)
}
