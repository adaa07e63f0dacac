import { shallowRef, type ShallowRef } from 'vue'
import { isRecord } from '@/utils/records'
import { callSchool, unanswered } from './call'
import { getQueryVariable } from './query'
import { settings } from './settings'

const PLATFORM = '200'

/** The school that the page's address names. */
export const schoolId = getQueryVariable('orgDeptId') || PLATFORM

/** Opens the app at that school. With the platform's own in its address it would sign its member out. */
export const appUrl = schoolId === PLATFORM ? settings.appUrl : `${settings.appUrl}?orgDeptId=${schoolId}`

interface AppInfo {
  appIcon?: string
  appName?: string
  apkDownloadUrl?: string
  appleStoreUrl?: string
  /** Picture of the code that opens the school's mini-program. */
  schoolMinappUrl?: string
}

export interface SchoolApp {
  info: ShallowRef<AppInfo | undefined>
  /** Asks for what is missing; returns why it still is. */
  load(): Promise<string>
}

/** What the school says of its app, asked for at once. The page bears its name. */
export function useSchoolApp(headers?: Record<string, string>): SchoolApp {
  const info = shallowRef<AppInfo>()
  let asked: Promise<string> | undefined

  async function ask(): Promise<string> {
    const query = `orgDeptId=${schoolId}&userAgent=${encodeURIComponent(navigator.userAgent)}`
    const { code, msg, data } = await callSchool<AppInfo>(`/api-pro/school/org/app/info?${query}`, { headers })
    if (code !== 200 || !isRecord(data)) return (code !== 200 && msg) || unanswered.msg
    info.value = data
    document.title = data.appName || document.title
    return ''
  }

  async function load(): Promise<string> {
    if (info.value) return ''
    const fault = await (asked ??= ask())
    asked = undefined
    return fault
  }

  void load()
  return { info, load }
}
