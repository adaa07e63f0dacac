/** An answer, or a look at newer messages, brings the page /demo anew: what was unfolded stays so, and in its place. */
const folds = [...document.querySelectorAll('details')]

const { open = [], place } = JSON.parse(sessionStorage.desk ?? '{}')
for (const fold of folds) fold.open = open.includes(fold.id)
if (place) scrollTo(0, place)

function keep(place) {
  sessionStorage.desk = JSON.stringify({ open: folds.filter((fold) => fold.open).map(({ id }) => id), place })
}

// The next page may be there before this one hears that it is closing.
addEventListener('toggle', () => keep(), true)
addEventListener('submit', () => keep(scrollY))

/** Only people have an edition of the app to themselves: whoever follows another link gets the usual one. */
addEventListener('click', ({ target }) => {
  if (!target.closest('a')?.pathname.startsWith('/mobile/')) return
  const config = JSON.parse(localStorage.getItem('config')) ?? {}
  delete config.siteType
  localStorage.setItem('config', JSON.stringify(config))
})
