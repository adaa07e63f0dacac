/** What the app begins with though no first screen needs it. */
export { loadServerUrls } from './calls/server-list'
export { wakeQueue } from './services/downloads/launch'
export { sendAll } from './services/learning/waiting'
export { getNotifyData } from './services/school/notice-check'
