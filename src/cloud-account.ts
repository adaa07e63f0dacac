/** The platform's account in the video cloud that all lessons of service 11 belong to, whichever school teaches them. */
export const COMMON_ACCOUNT = '3C9D82B1F06E4A5D'
