/** What the service decides about an attempt, and the app says beforehand. */

/** In ms: so long after the end of an exam its answers still count. */
export const GRACE = 120_000
/** Of a paper's score, where the paper itself names no pass mark. */
export const PASS_SHARE = 0.6
