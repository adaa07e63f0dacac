/** Ids, numbers and flags arrive as such or as text, depending on how the call was sent: these read both. */

export const text = (value: unknown): string => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

export const number = (value: unknown): number => Number(text(value)) || 0

export const list = (value: unknown): string[] => (Array.isArray(value) ? value.map(text) : text(value).split(',').filter(Boolean))

export const flag = (value: unknown): boolean => String(value) === 'true'

/** Whether two ids name the same thing; an empty one names nothing. */
export const same = (a: unknown, b: unknown): boolean => text(a) !== '' && text(a) === text(b)

export const escapeHtml = (words: string): string => words.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
