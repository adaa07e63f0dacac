import { number } from './fields'

/** Amounts are added up in whole cents, since sums of yuan with their decimals go astray; answers tell them in yuan. */

export const toCents = (yuan: unknown): number => Math.round(number(yuan) * 100)

export const toYuan = (cents: number): string => (cents / 100).toFixed(2)
