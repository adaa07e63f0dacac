/** The number of an identity card, by its shape: neither the check digit nor the calendar is looked at. */
export const isIdCard = (number: string): boolean => /^[1-9]\d{5}(?:1[89]|20|3\d)\d{2}(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(number)
