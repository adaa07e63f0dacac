import { httpRequest } from '@/runtime'
import { storedToken } from './gate'
import { getServerUrl } from './server'

/** Ends the session at the service. Any answer will do; it rejects only when none came. */
export async function endSession(): Promise<void> {
  await httpRequest({
    url: `${getServerUrl()}/auth/token/logout`,
    method: 'DELETE',
    header: { Authorization: `Bearer ${storedToken()}` },
  })
}
