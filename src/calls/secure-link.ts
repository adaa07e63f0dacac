import { getServerUrl } from './server'

/** Files are fetched securely, whatever their links say; those of our own server as it is reached itself. */
export const secure = (link: string): string => (link.startsWith(`${getServerUrl()}/`) ? link : link.replace(/^http:/, 'https:'))
