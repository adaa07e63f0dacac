/*
 * Answers what the app needs to know of a school before and beside its lessons: settings, majors,
 * home page, banners and hot majors. Most routes take the school from the call through `schoolOf`,
 * while two find it by name or id and refuse an unknown one. `schoolAnswer` puts the large answer
 * together for both ways of asking, so the two can't drift apart.
 */
import { keys } from '../../../src/keys'
import { encryptAes } from '../../../src/runtime/ciphers'
import { membersKnownAs } from '../../account/routes/auth'
import type { Major } from '../../data/majors'
import { publicYears } from '../../data/public-courses'
import { schools, type School } from '../../data/schools'
import { number, same, text } from '../../fields'
import { ok, Refusal, type Call, type Routes } from '../../topic'
import { categoriesOf, findMajor, findSchool, schoolOf } from '../catalogue'

/**
 * Takes the key from the app's own sources, so a change there changes these values as well.
 */
const encipher = (plain: string): string => encryptAes(plain, keys.aes, keys.aes)

/**
 * The switches differ in form: `isPay` is the text '0' or '1', `pay_wx_app_switch` a number and
 * `integral_money_switch` the word 'true'. Keep each form when changing a value, since a strict
 * comparison would tell them apart.
 */
const schoolSettings = (school: School, host: string) => ({
  orgDeptId: school.id,
  school_name: school.name,
  deptName: school.fullName,
  schoolShareDesc: `${school.name}，和我一起备考`,
  school_domain_name: host,
  school_color_logo: `/static/images/logo-${school.logo}.svg`,
  school_white_logo: `/static/images/logo-${school.logo}-white.svg`,
  school_icon: `/static/images/logo-${school.logo}.svg`,
  school_video_log: `/static/images/logo-${school.logo}-white.svg`,
  school_app_start_images: '',
  customer_service_qrcode: '/static/images/qrcode.svg',
  customer_service_wechat: school.wechat,
  customer_service_phone: school.phone,
  customer_service_link: school.withoutChat ? '' : '/demo/service',
  wechat_appid: school.hasOfficialAccount ? `wx-demo-${school.id}` : '',
  wx_routine_appid: `wx-routine-${school.id}`,
  wxLiveAppId: `wx-live-${school.id}`,
  wxLiveGhId: `gh-live-${school.id}`,
  auditionType: school.auditionType ?? 0,
  isPay: school.withoutSales ? '0' : '1',
  isShowPrimaryPrice: 0,
  yue_pay_switch: 1,
  pay_wx_app_switch: school.withoutWechatPay ? 0 : 1,
  ali_pay_switch: 1,
  integral_money_switch: 'true',
  isSysUpdating: '0',
  sysUpdatingTime: '',
  sysUpdatingIcon: '',
  loginNum: 3,
  remark: school.about,
  // The stores look at this version before learners get it.
  isOrgShow: '0',
  version: '120',
  ccLeaderAppId: encipher('demo-platform'),
  ccOrgAppId: encipher(`demo-school-${school.id}`),
  quoteId: encipher(JSON.stringify(['demo-platform-key', `demo-school-${school.id}-key`])),
})

/**
 * A major with a `specialtyId` goes by that id and ends the tree there. Any other goes by its
 * `majorId` and has its subjects below it. In a subject, `value` and `label` come after the spread
 * so that they win over fields of the same name.
 */
const majorNode = (major: Major) => ({
  value: major.specialtyId ?? major.majorId,
  label: major.majorName,
  children: major.specialtyId
    ? []
    : major.subjects.map((subject) => ({ ...subject, value: subject.subjectId, label: subject.abbrName || subject.subjectName })),
})

/**
 * `majors` is taken out of each category and comes back as `children`, so the tree has the same
 * shape at every level. `childOrgId` is filled only for a school that has a head school.
 */
const schoolAnswer = (school: School, host: string) => ({
  orgConfig: schoolSettings(school, host),
  orgDeptId: school.id,
  childOrgId: school.headId ? school.id : '',
  majors: categoriesOf(school).map(({ majors, ...category }) => ({ ...category, children: majors.map(majorNode) })),
  zjAllYears: publicYears.map(({ majorId: year }) => String(year)),
})

/**
 * Includes the port if the origin names one that isn't the default.
 */
const hostOf = (call: Call): string => new URL(call.origin).host

/** Pages that a school can preview before it puts them up as its home. */
const themePage = (id: number) => ({ themePageId: id, pageUrl: `/views/homes/home${id}/home${id}`, themeColor: 'blue' })

/** As the question bank's tab asks for its own. */
const BANK_BANNERS = 2

export const routes: Routes = {
  'GET /api-pro/school/org/getOrgInfo': (call) => ok(schoolAnswer(schoolOf(call), hostOf(call))),

  'GET /api-pro/school/org/getOrgInfoByName': (call) => {
    const name = text(call.data.orgName)
    // Either the short or the full name will do; the first school that matches is answered.
    const school = schools.find((school) => same(school.name, name) || same(school.fullName, name))
    if (!school) throw new Refusal(500, '机构不存在')
    return ok(schoolAnswer(school, hostOf(call)))
  },

  'GET /api-pro/school/org/getOrgInfoByMemberAccount': (call) => {
    const school = findSchool(call.data.orgId)
    if (!school) throw new Refusal(500, '机构不存在')
    // Each matching member gives one entry, under the school that the member belongs to. That may
    // be another than the one asked about, so each is looked up anew.
    const known = membersKnownAs(call, school, text(call.data.account)).map(({ orgDeptId }) => findSchool(orgDeptId)!)
    return ok(known.map(({ id, name, fullName }) => ({ deptId: id, companyName: fullName, schoolName: name })))
  },

  'GET /api-pro/school/org/getHomeTemplate': (call) => {
    const { themeColor, layout = 1 } = schoolOf(call)
    // Takes only the address from `themePage`, as the colour is the school's own and not the
    // preview's blue. A school without a colour gets null, whatever its layout.
    return ok(themeColor ? { pageUrl: themePage(layout).pageUrl, themeColor } : null)
  },

  'GET /api-pro/school/org/getPageInfo': ({ data }) => {
    const id = number(data.themePageId)
    // Only the pages 1 to 5 can be previewed; the id becomes part of the page's path.
    if (id < 1 || id > 5) throw new Refusal(500, '页面不存在')
    return ok(themePage(id))
  },

  'GET /api-pro/school/org/getBanner': (call) => {
    const { banners, bankBanners = [] } = schoolOf(call)
    // Any other code, or none, gets the home banners. A school without banners for the bank
    // answers an empty list there.
    return ok(same(call.data.dictCode, BANK_BANNERS) ? bankBanners : banners)
  },

  'GET /api-pro/school/org/getHotMajor': (call) => ok(schoolOf(call).hotMajors.map((id) => ({ majorId: id, majorName: findMajor(id)!.majorName }))),

  'GET /api-shop/front/share': (call) => {
    const { name, logo } = schoolOf(call)
    return ok({ title: `${name}：好课等你来学`, img: `/static/images/logo-${logo}.svg` })
  },
}
