/*
 * Reads a grade from the label for screen readers: 4.46 is rounded to 4.5, a numeric string counts
 * like its number, and null as 0.
 */
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import StarRating from './StarRating.vue'

test.each([[4.46, '4.5星'], ['4.5', '4.5星'], [null, '0星']])('a grade that is answered as %o is drawn', (modelValue, name) => {
  document.body.innerHTML = '<div id="app"></div>'
  createApp(StarRating, { modelValue }).mount('#app')
  expect(document.querySelector('[role="img"]')?.getAttribute('aria-label')).toBe(name)
})
