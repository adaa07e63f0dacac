/** Where the school's films can be played from; `demo/static/videos/make-films.mjs` makes them. */

const file = (definition: string, name: string) => ({ definition, playURL: `/static/videos/${name}.mp4` })
const inThreeSizes = (film: string) => [file('FD', `${film}-360`), file('SD', `${film}-480`), file('HD', `${film}-720`)]

export const filmUrls = {
  listen: inThreeSizes('listen'),
  notes: inThreeSizes('notes'),
  exercises: [file('SD', 'exercises-360')],
  /** Comes only as fast as it plays. */
  review: [file('SD', 'paced/review-360')],
  /** All of them in one, as long as a real lesson. */
  methods: [file('SD', 'methods-360')],
}

/** In seconds. */
export const lengthOf = (film: keyof typeof filmUrls): number => (film === 'methods' ? 480 : 120)
