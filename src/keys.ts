/** Keys and secrets that the app shares with the services; a school of its own sets its own. */
export const keys = {
  /** Enciphers the stored server address and the server list. */
  des: 'porun',
  /** Enciphers the video-cloud accounts in the school's settings. */
  aes: '5081730264950318',
  clientId: 'tavrel_app',
  clientSecret: '740815',
  /** Lets guests try the app on an iPhone while its new version is being reviewed. */
  guestName: 'youke',
  guestPassword: 'Youke2027',
  noticeAppId: 4,
  noticeAppSecret: 'QLMRTSA7B39460KE1UX',
}
