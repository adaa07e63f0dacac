/** An answer brings the page /demo anew: what was unfolded stays so, and in its place. */
const folds = [...document.querySelectorAll('details')]

const left = JSON.parse(sessionStorage.desk ?? 'null')
delete sessionStorage.desk
if (left) {
  for (const fold of folds) fold.open = left.open.includes(fold.id)
  scrollTo(0, left.top)
}

addEventListener('submit', () => {
  sessionStorage.desk = JSON.stringify({ open: folds.filter(({ open }) => open).map(({ id }) => id), top: scrollY })
})
