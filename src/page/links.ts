import { toLogin } from '@/calls'
import { events, navigation, type PageAddress, type QueryInput } from '@/runtime'
import { useSession } from '@/store/session'

/** Where a `<page-link>` leads. */
export interface Target {
  to: PageAddress
  query?: QueryInput
}

/** Tells a tab page, by the followed address, that it is to show what a link to it promises; the tab bar leads to where it was left. */
export const LINK_FOLLOWED = 'linkFollowed'

export interface Gates {
  /** Guests may follow it. */
  allow?: boolean
  /** The membership benefit it needs. */
  auth?: string
}

/** Follows a link, also one from the services: past the login and the membership, to a page or a tab. */
export async function followLink(address: string, { allow, auth }: Gates = {}): Promise<boolean> {
  const { isLogin, examAuthInfo, setIsShowVip } = useSession()
  if (!isLogin && !allow) return toLogin()
  if (!auth || examAuthInfo.benefits.some(({ code }) => code === auth)) {
    events.emit(LINK_FOLLOWED, address)
    return navigation.follow(address)
  }
  setIsShowVip(true)
  return false
}
