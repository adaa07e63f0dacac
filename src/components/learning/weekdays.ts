/** From Sunday on, as `getDay()` counts them. */
export const WEEKDAYS = [...'日一二三四五六']
