/** What the web pages beside the app are set to; a platform of its own sets its own. */
export const settings = {
  /** They sign in as a client of their own. */
  clientId: 'tavrel_h5',
  clientSecret: '318572',
  logo: '/static/images/logo.svg',
  /** The app, which takes a school's `orgDeptId`. An iPhone is led there when the school names no page of the store. */
  appUrl: '/mobile/',
  /** Packages and store pages of the platform's other apps. */
  customerApp: { android: '/demo/other-apps', ios: '/demo/other-apps' },
  callApp: { android: '/demo/other-apps', ios: '' },
  officialAccountUrl: '/api-pro/common/wx/index',
  introduction: '/static/previews/methods.mp4',
}
