import { dateTimeText } from './dates'
import { remember, type Call } from './topic'

const last = remember('last number', () => ({ count: 0 }))

/** Names what is ordered or paid. */
export const newNumber = (call: Call): string => dateTimeText(new Date()).replace(/\D/g, '') + String(++last(call).count).padStart(6, '0')
