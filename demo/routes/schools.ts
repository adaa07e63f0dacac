/*
 * Answers what an app needs to present itself as a certain school: settings, majors, banners,
 * pages, exam dates and updates. The school comes from the call itself, from a name or from an id,
 * and the first two lead to the same full answer. Only the lookup by account reads the shared
 * state; the rest works from the catalogue and fixed data.
 */
import { categoriesOf, findMajor, findSchool, schoolOf } from '../catalogue'
import { addDays, dayText, monthDayText, nextYearly } from '../dates'
import { number, same, text } from '../fields'
import { ok, Refusal, type Call, type Routes } from '../http'
import type { State } from '../state'
import type { Major } from '../data/majors'
import { patchFile } from '../data/patch'
import { schools, type School } from '../data/schools'
import { membersKnownAs } from './auth'
import { encryptAes } from '../../src/runtime/ciphers'
import { keys } from '../../src/keys'

const encipher = (plain: string): string => encryptAes(plain, keys.aes, keys.aes)

/**
 * The switches differ in form: some are numbers, some are digits in a string, and one is the word
 * true as a string. A change has to keep the form of each. The last entry enciphers a pair as one
 * JSON text, the platform's part before the school's.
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
  customer_service_link: '/demo/service',
  wechat_appid: school.id === 1184 ? 'wx-demo-1184' : '',
  wx_routine_appid: `wx-routine-${school.id}`,
  wxLiveAppId: `wx-live-${school.id}`,
  wxLiveGhId: `gh-live-${school.id}`,
  auditionType: 0,
  isPay: '1',
  isShowPrimaryPrice: 0,
  yue_pay_switch: 1,
  pay_wx_app_switch: 1,
  ali_pay_switch: 1,
  integral_money_switch: 'true',
  isSysUpdating: '0',
  sysUpdatingTime: '',
  sysUpdatingIcon: '',
  loginNum: 3,
  remark: school.about,
  isOrgShow: '1',
  version: '',
  ccLeaderAppId: encipher('demo-platform'),
  ccOrgAppId: encipher(`demo-school-${school.id}`),
  quoteId: encipher(JSON.stringify(['demo-platform-key', `demo-school-${school.id}-key`])),
})

/**
 * A major with a specialty id is a leaf under that id. Any other goes by its major id and has its
 * subjects as children, labelled with the short name or, if that is empty, the full one.
 */
const majorNode = (major: Major) => ({
  value: major.specialtyId ?? major.majorId,
  label: major.majorName,
  children: major.specialtyId
    ? []
    : major.subjects.map((subject) => ({ ...subject, value: subject.subjectId, label: subject.abbrName || subject.subjectName })),
})

/**
 * The child id is filled only for a school that has a head school. The years run backwards from
 * the current one: in 2030 they are 2030, 2029 and 2028.
 */
const schoolAnswer = (school: School, host: string) => ({
  orgConfig: schoolSettings(school, host),
  orgDeptId: school.id,
  childOrgId: school.headId ? school.id : '',
  majors: categoriesOf(school).map(({ majors, ...category }) => ({ ...category, children: majors.map(majorNode) })),
  zjAllYears: [0, 1, 2].map((ago) => String(new Date().getFullYear() - ago)),
})

/**
 * Keeps a port that isn't the default of the scheme.
 */
const hostOf = (call: Call): string => new URL(call.origin).host

/** Pages that a school can preview before it puts them up as its home. */
const themePage = (id: number) => ({ themePageId: id, pageUrl: `/views/homes/home${id}/home${id}`, themeColor: 'blue' })

/**
 * Every date is counted in days from the next exam. For an exam on 20 May, the admission tickets
 * span 13 to 19 May and the scores come from 19 July.
 */
function timeAxis(major: Major) {
  const exam = nextYearly(major.examDay)
  const between = (first: number, last: number): string =>
    `${monthDayText(addDays(exam, first))}—${monthDayText(addDays(exam, last))}`
  // Taken from the exam and not from today, as the next one can fall in the coming year.
  const year = exam.getFullYear()
  // A flat list that forms a tree through the parent ids, with 0 for the top level. Subjects hang
  // below item 4 under their own ids, so none of these may be 1 to 4.
  const items = [
    { itemId: 1, parentId: 0, name: '报考指南', details: '' },
    { itemId: 2, parentId: 1, name: '报名条件', details: `<p>报考${major.majorName}，请先核对学历与从业年限要求，具体以当年报名公告为准。</p>` },
    { itemId: 3, parentId: 1, name: '报名流程', details: '<p>注册账号 → 填写信息 → 上传照片 → 资格核查 → 缴费 → 打印报名表。</p>' },
    { itemId: 4, parentId: 0, name: '考试科目', details: '' },
    ...major.subjects.map(({ subjectId, subjectName }) => ({
      itemId: subjectId, parentId: 4, name: subjectName, details: `<p>《${subjectName}》为${major.majorName}考试科目之一。</p>`,
    })),
  ]
  return {
    year,
    majorName: major.majorName,
    overTime: dayText(exam),
    startTime: `${dayText(exam)} 09:00:00`,
    signUpTime: between(-80, -70),
    zkzTime: between(-7, -1),
    examTime: monthDayText(exam),
    selectScoreTime: `${monthDayText(addDays(exam, 60))}起`,
    getCardTime: `${monthDayText(addDays(exam, 120))}起`,
    timeAxisItemList: items,
  }
}

/** A patch fits the one version that it was made for; other phones are up to date. */
const patches = [{ from: 109, versionCode: '110', note: '1. 首页加载更快\n2. 修复已知问题' }]

export const schoolRoutes = (state: State): Routes => ({
  'GET /api-pro/school/org/getOrgInfo': (call) => ok(schoolAnswer(schoolOf(call), hostOf(call))),

  'GET /api-pro/school/org/getOrgInfoByName': (call) => {
    const name = text(call.data.orgName)
    // The short or the full name will do; if several schools match, the first in the list wins.
    const school = schools.find((school) => same(school.name, name) || same(school.fullName, name))
    if (!school) throw new Refusal(500, '机构不存在')
    return ok(schoolAnswer(school, hostOf(call)))
  },

  'GET /api-pro/school/org/getOrgInfoByMemberAccount': ({ data }) => {
    const school = findSchool(data.orgId)
    if (!school) throw new Refusal(500, '机构不存在')
    // Gives one row for each member found, naming the school of that member, which needn't be the
    // one asked about. No match gives an empty list.
    const known = membersKnownAs(state, school, text(data.account)).map(({ orgDeptId }) => findSchool(orgDeptId)!)
    return ok(known.map(({ id, name, fullName }) => ({ deptId: id, companyName: fullName, schoolName: name })))
  },

  'GET /api-pro/school/org/getHomeTemplate': (call) => {
    // A school without a theme colour has no template and gets null. Otherwise it is always page
    // 1, in the school's own colour instead of the page's default.
    const { themeColor } = schoolOf(call)
    return ok(themeColor ? { pageUrl: themePage(1).pageUrl, themeColor } : null)
  },

  'GET /api-pro/school/org/getPageInfo': ({ data }) => {
    const id = number(data.themePageId)
    // Page ids run from 1 to 5.
    if (id < 1 || id > 5) throw new Refusal(500, '页面不存在')
    return ok(themePage(id))
  },

  'GET /api-pro/school/org/getBanner': (call) => ok(schoolOf(call).banners),

  'GET /api-pro/school/org/getHotMajor': (call) =>
    ok(schoolOf(call).hotMajors.map((id) => ({ majorId: id, majorName: findMajor(id)!.majorName }))),

  'GET /api-pro/school/org/getTimeAxis': ({ data }) => {
    const major = findMajor(data.majorId)
    // An unknown major gives an empty list instead of a refusal.
    return ok(major ? [timeAxis(major)] : [])
  },

  'GET /api-pro/school/org/app/appVersion/checkUpdate': ({ data }) => {
    // The sender's version must equal the patch's starting version: 109 is offered 110, while 108
    // is told that there is no update.
    const patch = patches.find(({ from }) => same(from, data.versionCode))
    // The order of the fields matters: the patch file's own can replace the empty package address,
    // but not the version or the note that follow it.
    return ok(patch ? { update: true, pkgUrl: '', ...patchFile, versionCode: patch.versionCode, note: patch.note } : { update: false })
  },
})
