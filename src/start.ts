import { watch } from 'vue'
import { loadServerUrls } from './calls/server'
import { config } from './config'
import {
  events,
  forgetLaunchQuery,
  lockPortrait,
  log,
  navigation,
  networkType,
  onNetworkChange,
  phone,
  quietLine,
  restartApp,
  storage,
  takeClipboard,
  untilFetched,
  type Query,
} from './runtime'
import { followPromoter } from './services/account/account'
import { checkToken } from './services/account/session'
import { getNotifyData } from './services/school/notice-check'
import { getOrgInfo, visitSchool } from './services/school/school'
import { useLearner } from './store/learner'
import type { UserInfo } from './store/records'
import { useSchool } from './store/school'
import { useScreen } from './store/screen'
import { useSession } from './store/session'
import { sameId } from './utils/ids'

/** The school of a link that the app hasn't got to yet; a reload doesn't lose it. */
const WANTED_SCHOOL = 'wantedOrgId'

let linkToken = ''
let lastArguments = ''

/** What the member has done and the service hasn't heard of. No first screen needs it. */
async function sendWaiting(): Promise<void> {
  const { sendAnswers, sendReports } = await untilFetched(() => import('./services/learning/waiting'))
  void sendReports()
  void sendAnswers()
}

async function wakeDownloads(): Promise<void> {
  await quietLine()
  const { wakeQueue } = await untilFetched(() => import('./services/downloads/launch'))
  await wakeQueue()
}

/** Once for each run, without waiting for any answer. */
export function launch({ token = '', ...query }: Query): void {
  lockPortrait()
  if (query.deptId) query.orgDeptId = query.deptId
  storage.set('appQuery', query)
  if (query.orgDeptId) storage.set(WANTED_SCHOOL, query.orgDeptId)
  linkToken = token
  forgetLaunchQuery(['token', 'memberId', 'orgDeptId', 'deptId', 'curMajorId'])

  navigation.onMove((move, page) => log.info(move, page.path))
  if (query.curMajorId) useLearner().followLink(query.curMajorId)
  storage.set('updateClose', 1)
  void wakeDownloads()
  // The speed readings of the player are started here.
  void loadServerUrls()
  onNetworkChange((type) => void (type === 'none' || sendWaiting()))
  watch(() => useSession().isLogin, () => void sendWaiting())
  // It is sent before the study tab is there.
  events.on('getTaskId', useLearner().setTaskId)
}

/** Another app of the phone hands over a page to open. */
function openHandedOverPage(): void {
  if (!phone.launchArguments || phone.launchArguments === lastArguments) return
  lastArguments = phone.launchArguments
  try {
    const { page } = JSON.parse(lastArguments) as { page?: string }
    if (page) void navigation.follow(page)
  } catch {
    // Arguments for somebody else.
  }
}

/** The page that offers the app for download leaves its school on the clipboard. */
async function takeSchoolFromClipboard(): Promise<void> {
  const school = useSchool()
  try {
    const { orgDeptId = '' } = JSON.parse((await takeClipboard()) ?? '{}') as { orgDeptId?: string }
    if (orgDeptId) school.setLockOrgId(orgDeptId)
    school.setOrgDeptId(orgDeptId)
  } catch {
    // Something else was on the clipboard.
  }
}

/** The school that the app serves: the one it has, else the build's own, else the one that it was downloaded for. */
async function enterOwnSchool(): Promise<void> {
  const school = useSchool()
  if (config.lockOrgId) {
    if (!school.lockOrgId) {
      school.setOrgDeptId(config.lockOrgId)
      school.setLockOrgId(config.lockOrgId)
    }
  } else if (!school.orgDeptId) {
    const older = storage.get<string>('deptId')
    if (older) school.setOrgDeptId(older)
    else await takeSchoolFromClipboard()
  }
  await getOrgInfo()
}

/** A link leads to another school, if the service knows it. */
async function followSchool(): Promise<void> {
  const wanted = storage.get<string>(WANTED_SCHOOL)
  if (wanted && (await visitSchool(wanted))) storage.remove(WANTED_SCHOOL)
}

/** Another tab has signed somebody in or out, or gone to another school, over what this one has stored. */
function isOvertaken(): boolean {
  const school = useSchool()
  const member = storage.get<UserInfo>('userInfo') || {}
  return (
    !sameId(member.userId, useSession().uid) ||
    !(['orgDeptId', 'lockOrgId', 'childOrgId'] as const).every((id) => sameId(storage.get<string>(id), school[id]))
  )
}

/** At start and at each return to the foreground, before any page hears of it. */
export function show(query: Query): void {
  if (isOvertaken()) return void restartApp()
  const learner = useLearner()
  if (!sameId(storage.get<string>('curMajorId'), learner.curMajorId)) learner.reread()
  openHandedOverPage()
  const session = useSession()
  // Who previews a paper is nobody's learner.
  if (query.examPreview === '1') useScreen().setExamPreview(1)
  else
    void checkToken(linkToken).then(() => {
      if (!session.isLogin) return
      void getNotifyData()
      void sendWaiting()
    })
  linkToken = ''
  void followSchool().then(enterOwnSchool)

  // A card in a chat names the member in its own way.
  const promoter = query.spread || query.inviteeId
  if (promoter) followPromoter(promoter)
  void networkType().then((type) => useScreen().setIsNetWork(type !== 'none'))
}
