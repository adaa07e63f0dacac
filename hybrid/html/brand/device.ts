import { ref, watchEffect } from 'vue'

/** Each page of the site has a variant for computers and one for phones, which the page itself names. */
const { classList } = document.documentElement
const isForPhones = classList.contains('phone')
const narrow = matchMedia('(max-width: 799.98px)')

/** A narrow window has the phones' variant, whatever it calls itself. */
export const isPhone = ref(isForPhones || narrow.matches)

narrow.addEventListener('change', () => (isPhone.value = isForPhones || narrow.matches))
watchEffect(() => {
  classList.toggle('phone', isPhone.value)
  classList.toggle('computer', !isPhone.value)
})
