/** Moves the page there within this time, in ms, unless the reader scrolls meanwhile. */
export function scrollPage(to: number, time: number): void {
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return scrollTo(0, to)
  const from = scrollY
  const start = performance.now()
  let last = from
  function step(now: number): void {
    if (Math.abs(scrollY - last) > 2) return
    const part = Math.min(1, Math.max(0, now - start) / time)
    scrollTo(0, from + ((to - from) * (1 - Math.cos(part * Math.PI))) / 2)
    last = scrollY
    if (part < 1) requestAnimationFrame(step)
  }
  requestAnimationFrame(step)
}

/** As far above the section as its `scroll-margin-top` says. */
export function scrollToMark(mark: string, time: number): void {
  const section = document.getElementById(mark)
  if (section) scrollPage(scrollY + section.getBoundingClientRect().top - parseFloat(getComputedStyle(section).scrollMarginTop), time)
}

const seen = new IntersectionObserver((entries) => {
  for (const { target, isIntersecting } of entries) if (isIntersecting) target.classList.add('seen')
})

/** A picture that fades in when it comes into view. */
export const vLate = {
  mounted(picture: HTMLElement): void {
    picture.classList.add('late')
    seen.observe(picture)
  },
}
