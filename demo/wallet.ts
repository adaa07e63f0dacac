import { rememberOfMember } from './members'
import { toCents } from './money'

/** What a member can pay with: the balance in cents, and points, each worth one. */
export const wallet = rememberOfMember('wallet', ({ balance = 0, points = 0 }) => ({ balance: toCents(balance), points }))
