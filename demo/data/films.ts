/** Where the school's films can be played from; `demo/static/videos/make-films.mjs` makes them. Each takes two minutes. */

const file = (definition: string, name: string) => ({ definition, playURL: `/static/videos/${name}.mp4` })
const inThreeSizes = (film: string) => [file('FD', `${film}-360`), file('SD', `${film}-480`), file('HD', `${film}-720`)]

export const filmUrls = {
  listen: inThreeSizes('listen'),
  notes: inThreeSizes('notes'),
  exercises: [file('SD', 'exercises-360')],
  /** Comes only as fast as it plays. */
  review: [file('SD', 'paced/review-360')],
}
