/**
 * Holds the drawings of the tab bar's icons as SVG path data, one `plain` and one `selected` shape
 * for each tab. `tabIcons` is read by position, so moving an entry gives its drawing to another
 * tab. A shape is a single path string, some of them joined from pieces only to keep the lines
 * short.
 */
export interface TabIcon {
  plain: string
  selected: string
}

/**
 * A disc of radius 10 around (12, 12). The pen ends where it began, at (12, 22), and the relative
 * `m` that follows counts from there: `m0-2` goes to (12, 20), where a circle of radius 8 runs the
 * other way round and so leaves a ring.
 */
const circle = 'M12 22a10 10 0 1 1 0-20a10 10 0 0 1 0 20'

/** Path data on a 24 × 24 grid, to be filled with `currentColor`, in the order of the tab bar. */
export const tabIcons: readonly TabIcon[] = [
  {
    plain:
      'M19 19V9.8l-7-5.52L5 9.8V19zm2 1a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V9.31a1 1 0 0 1 .38-.78l8-6.31a1 1 0 0 1 1.24 0l8 6.31' +
      'a1 1 0 0 1 .38.78zM7 12h2a3 3 0 1 0 6 0h2a5 5 0 0 1-10 0',
    selected:
      'M21 20a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V9.31a1 1 0 0 1 .38-.78l8-6.31a1 1 0 0 1 1.24 0l8 6.31a1 1 0 0 1 .38.78z' + 'M7 12a5 5 0 0 0 10 0h-2a3 3 0 1 1-6 0z',
  },
  {
    plain: circle + 'm0-2a8 8 0 1 0 0-16a8 8 0 0 0 0 16m4.5-12.5L14 14l-6.5 2.5L10 10zM12 13a1 1 0 1 0 0-2a1 1 0 0 0 0 2',
    selected: circle + 'm4.5-14.5L10 10l-2.5 6.5L14 14zM12 13a1 1 0 1 1 0-2a1 1 0 0 1 0 2',
  },
  {
    plain:
      'M13 21v2h-2v-2H3a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1h6a4 4 0 0 1 3 1.35A4 4 0 0 1 15 3h6a1 1 0 0 1 1 1v16a1 1 0 0 1-1 1z' +
      'm7-2V5h-5a2 2 0 0 0-2 2v12zm-9 0V7a2 2 0 0 0-2-2H4v14z',
    selected: 'M21 21h-8V6a3 3 0 0 1 3-3h5a1 1 0 0 1 1 1v16a1 1 0 0 1-1 1m-10 0H3a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1h5a3 3 0 0 1 3 3zh2v2h-2z',
  },
  {
    plain: 'm16.76 3l-2 2H5v14h14V9.24l2-2V20a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zm3.73-.9L21.9 3.5l-9.2 9.2h-1.4v-1.41z',
    selected: 'm16.76 3L9.3 10.46v4.25h4.24L21 7.24V20a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zm3.73-.9L21.9 3.5l-9.2 9.2h-1.4v-1.41z',
  },
  {
    plain:
      'M20 22h-2v-2a3 3 0 0 0-3-3H9a3 3 0 0 0-3 3v2H4v-2a5 5 0 0 1 5-5h6a5 5 0 0 1 5 5zm-8-9a6 6 0 1 1 0-12a6 6 0 0 1 0 12' +
      'm0-2a4 4 0 1 0 0-8a4 4 0 0 0 0 8',
    selected: 'M20 22H4v-2a5 5 0 0 1 5-5h6a5 5 0 0 1 5 5zm-8-9a6 6 0 1 1 0-12a6 6 0 0 1 0 12',
  },
]
