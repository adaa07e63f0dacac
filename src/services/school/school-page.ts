import { endpoint, type Flags } from '@/calls'

/** The school's home page: `pageUrl` picks the layout, `themeColor` the colours of the whole app. */
export interface HomeTemplate {
  pageUrl?: string
  themeColor?: string
}

export interface Banner {
  /** Its picture. */
  blannerUrl: string
  /** A web address, or a page of the app. */
  toPath?: string
}

// The same for everybody, and the first that is to be seen.
const open: Flags = { noCheckAuth: true, noWait: true }

export const getHomeTemplate = endpoint<HomeTemplate | null>('GET', '/api-pro/school/org/getHomeTemplate', open)
/** A page that the school wants to look at before it puts it up. */
export const getHomeTemplateById = endpoint<HomeTemplate | null>('GET', '/api-pro/school/org/getPageInfo')
export const getBannerList = endpoint<Banner[]>('GET', '/api-pro/school/org/getBanner', open)
export const getHotMajor = endpoint<{ majorId: number; majorName: string }[]>('GET', '/api-pro/school/org/getHotMajor')
