/** Each page of the site has a variant for computers and one for phones, which the page itself names. */
export const isPhone = document.documentElement.classList.contains('phone')
