import { defineStore } from 'pinia'
import { computed } from 'vue'
import { navigation, storage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import { useDownloads } from './downloads'
import { field, kept, useFields } from './fields'
import { setSpread } from './global-data'
import { useLearner } from './learner'
import type { ExamAuthInfo, UserInfo } from './records'
import { useSchool } from './school'
import { followSignOut, forgetLapsed, forgetSignedOut } from './traces'

const nobody: UserInfo = { userId: '' }
const noBenefits: ExamAuthInfo = { benefits: [], finishTime: null, openVip: false }

/** Who is signed in, and what their question-bank membership opens. */
export const useSession = defineStore('session', () => {
  followSignOut()
  const fields = useFields({
    userInfo: kept<UserInfo>(nobody),
    unionId: kept(''),
    /** The last login was refused because the account has reached its limit of devices. */
    deviceRestrict: field(false),
    loginErrMsg: field(''),
    examAuthInfo: kept<ExamAuthInfo>(noBenefits),
    /** Whose login has lapsed, until somebody signs in or out. */
    lapsedId: kept<Id>(''),
    /** Asks the question-bank tab for its membership popup. */
    isShowVip: field(false),
  })
  const { userInfo } = fields

  const uid = computed<Id>(() => userInfo.value.userId ?? '')
  const isLogin = computed(() => uid.value !== '')
  /** Whose studying counts: a login that lapses in the middle of a lesson ends no lesson. */
  const studentId = computed<Id>(() => uid.value || fields.lapsedId.value)

  /** A record of the same member is laid over the known one; without a record nobody is signed in. */
  function setUserInfo(member?: UserInfo | null): void {
    let next = nobody
    let isAnother = false
    if (member) {
      const known = userInfo.value
      isAnother = Boolean(member.userId) && !sameId(member.userId, known.userId)
      // Who prepares for no specialty may come without a word of one.
      next = { ...(isAnother ? {} : known), ...member, majorObject: member.majorObject }
      next.isBind = Boolean(next.phonenumber)
      next.uid = next.userId
      const { specialtyId } = next.majorObject ?? {}
      if (specialtyId) next.majorId = specialtyId
      const { orgInfo, setShareTitle } = useSchool()
      setShareTitle(orgInfo.school_name || orgInfo.deptName)
    }
    fields.setUserInfo(next)
    // Without a word of their exam it is no news of that.
    if (isAnother || member?.majorId !== undefined) useLearner().followMember(next, isAnother)
  }

  /**
   * Signing out; `hasLapsed`: not by the member's own doing, and what they have begun waits for them. The school, the choice of
   * major and the finished downloads stay.
   */
  function clearUserInfo({ hasLapsed = false } = {}): void {
    if (!hasLapsed) {
      // While they can still keep what is theirs.
      if (studentId.value) {
        navigation.renewBeneath()
        if (isLogin.value) forgetSignedOut(uid.value)
        else forgetLapsed()
        useLearner().setUntoldMajor('')
      }
      useLearner().clearRecord()
      useDownloads().setDownloadingArr([])
      fields.setUnionId('')
      storage.remove('openId')
      setSpread('0')
    }
    fields.setLapsedId(hasLapsed ? studentId.value : '')
    fields.setUserInfo({})
    fields.setDeviceRestrict(false)
    fields.setExamAuthInfo(noBenefits)
    storage.set('token', null)
    storage.set('refresh_token', null)
    useLearner().setCurSubjectId(null)
  }

  /** The same member signs in once more: what they have begun stays theirs. */
  function leave(): void {
    fields.setLapsedId(studentId.value)
    fields.setUserInfo({})
  }

  return { ...fields, uid, isLogin, studentId, setUserInfo, clearUserInfo, leave }
})
