/** Where the school's films can be played from; `demo/films/make-films.mjs` makes them. */

const file = (definition: string, name: string) => ({ definition, playURL: `/static/videos/${name}.mp4` })
const inThreeSizes = (film: string) => [file('FD', `${film}-360`), file('SD', `${film}-480`), file('HD', `${film}-720`)]

export const filmUrls = {
  listen: inThreeSizes('listen'),
  notes: inThreeSizes('notes'),
  exercises: [file('SD', 'exercises-360')],
  review: [file('SD', 'review-360')],
  /** All of them in one, as long as a real lesson. */
  methods: [file('SD', 'methods-360')],
  /** Sound without a picture. */
  talk: [{ definition: 'SD', playURL: '/static/videos/listen.m4a' }],
}

/** In seconds. */
export const lengthOf = (film: keyof typeof filmUrls): number => (film === 'methods' ? 480 : 120)

/** Where the sound of a film lies by itself. */
export const soundUrls: Partial<Record<keyof typeof filmUrls, string>> = { listen: '/static/videos/listen.m4a' }

/** Stretches of a film, in seconds. */
export const knowledgePoints: Partial<Record<keyof typeof filmUrls, { name: string; start: number; end: number }[]>> = {
  methods: ['听课', '笔记', '刷题', '复习'].map((name, place) => ({ name, start: place * 120, end: (place + 1) * 120 })),
}
