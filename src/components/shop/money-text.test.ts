/*
 * Draws amounts just as they are given, so '59.00' keeps its zeros and 0 still counts, while
 * missing, empty and NaN leave nothing, not even the currency sign.
 */
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import MoneyText from './MoneyText.vue'

test.each([['59.00', '￥59.00'], [0, '￥0'], [undefined, ''], [null, ''], ['', ''], [NaN, '']])('an amount of %o is drawn as "%s"', (amount, text) => {
  document.body.innerHTML = '<div id="app"></div>'
  createApp(MoneyText, { amount }).mount('#app')
  expect(document.body.textContent).toBe(text)
})
