/** An amount in yuan, as the services answer it. A missing one counts as 0. */
export type Amount = number | string | null | undefined

/** Far below what any price or discount needs, and far above the dust that binary fractions leave. */
const exact = (value: number): number => Number(value.toFixed(6))

const read = (amount: Amount): number => Number(amount) || 0

export const Add = (one: Amount, other: Amount): number => exact(read(one) + read(other))
export const Sub = (from: Amount, amount: Amount): number => exact(read(from) - read(amount))
export const Mul = (one: Amount, other: Amount): number => exact(read(one) * read(other))

/** Rounded to the nearest hundredth, a half going up. */
export const twoDecimals = (amount: Amount): string => (Math.round(Mul(amount, 100)) / 100).toFixed(2)

/** Told by the service, or reckoned from what it has told. */
export const isKnown = (amount: Amount): boolean => amount !== null && amount !== undefined && amount !== '' && !Number.isNaN(amount)

/** Something for nothing: a price that isn't told is no price of 0. */
export const isZero = (price: Amount): boolean => isKnown(price) && Number(price) === 0

/** A price as it is shown; nothing while it isn't known. */
export const yuan = (amount: Amount): string => (isKnown(amount) ? `¥${amount}` : '')
