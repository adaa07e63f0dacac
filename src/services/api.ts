import { httpRequest, NoAnswer, storage, toast } from '@/runtime'
import type { UserInfo } from '@/store/records'
import { useSchool } from '@/store/school'
import { useSession } from '@/store/session'
import { sameId, type Id } from '@/utils/ids'
import { endpoint, request, type Flags, type Params } from './request'
import { switchSchool } from './school'
import { getServerUrl } from './server'

/** What the token endpoint answers; `access_token` only on success. */
export interface LoginAnswer {
  access_token?: string
  refresh_token?: string
  /** In seconds. */
  expires_in?: number
  user_id?: Id
  openId?: string
  unionId?: string
  data?: { openId?: string; unionId?: string }
  org_dept_id?: Id
  code?: number
  msg?: string
}

/** One school that knows an account. */
export interface AccountSchool {
  deptId: Id
  companyName?: string
  schoolName?: string
}

const quiet: Flags = { noLoading: true }
const open: Flags = { noCheckAuth: true }

/** The school service's session, school and member calls. */
export const api = {
  login,
  checkToken: endpoint('GET', '/auth/oauth/check_token'),
  getUserInfo: (params: Params = {}, flags: Flags = {}) =>
    request<UserInfo>('/api-shop/front/user', { data: params, header: (token) => ({ 'Admin-Token': token }) }, flags),
  getOrgInfoByMemberAccount: (params: { account: string; orgId: Id }) =>
    request<AccountSchool[]>(
      '/api-pro/school/org/getOrgInfoByMemberAccount',
      { data: { ...params, account: params.account.replace(/\s/g, '') } },
      open,
    ),
  getCode: endpoint('POST', '/api-pro/common/sendCode', open),
  findPsw: (params: Params = {}) =>
    request(
      '/api-pro/school/member/resetPwd',
      { method: 'POST', data: params, header: { 'Content-Type': 'application/json;charset=UTF-8' } },
      { ...quiet, ...open },
    ),
  getFavorMajors: endpoint<{ majorId: Id; majorName: string }[]>('GET', '/api-pro/school/member/major/list'),
  getMyCourseList: endpoint('GET', '/api-pro/school/member/getMyCourse'),
  /** A session of the video-cloud account `uid`, and for how many seconds it lasts. */
  getCCSdkSid: ({ uid }: { uid: string }, flags?: Flags) =>
    request<{ sdkSid: string; expire: number }>(
      `/api-pro/school/org/getCCSdkSid?userid=${encodeURIComponent(uid)}`,
      { data: { uid } },
      flags,
    ),
  /** `code`: the id of a short link, or that and the id of a promotion with "/" between them. */
  getByShort: (code: string, flags?: Flags) =>
    request(
      `/scrm-api/short/link/getByShort/${code.split('/').map(encodeURIComponent).join('/')}`,
      { data: { unionId: storage.get('unionId') } },
      { ...flags, ...open },
    ),
  /** How often a benefit of the question-bank membership can still be used. */
  getBenefitNum: endpoint<number>('GET', '/api-pro/exam/vip/getBenefitNum'),
}

/** Answers whatever the token endpoint says, and fails only when nothing came. */
async function login(params: Params): Promise<LoginAnswer> {
  const data = Object.fromEntries(Object.entries(params).filter(([, value]) => value !== null && value !== undefined))
  const { body } = await httpRequest<LoginAnswer>({
    url: `${getServerUrl()}/auth/oauth/token`,
    data: { majorId: storage.get('curMajorId') ?? '', ...data },
    header: { orgId: storage.get<string>('childOrgId') || storage.get<string>('orgDeptId') },
  }).catch((error: unknown) => {
    throw error instanceof NoAnswer ? '请求失败' : error
  })
  const session = useSession()
  if (body.code === 500) {
    session.setLoginErrMsg(body.msg ?? '')
    void toast(body.msg || '登录失败')
    return body
  }
  session.setLoginErrMsg('')
  const openId = body.openId || body.data?.openId
  const unionId = body.unionId || body.data?.unionId
  if (openId) storage.set('openId', openId)
  if (unionId) session.setUnionId(unionId)
  if (body.org_dept_id && !sameId(body.org_dept_id, useSchool().orgDeptId)) void switchSchool(body.org_dept_id)
  return body
}
