/**
 * A date text of the services as the phone's local time: "2027-01-05", "2027-01-05 09:30:00" and also
 * "2027-01-05T09:30:00.000Z", whose mark means nothing. Phones read such texts each in their own way, or not at all.
 * A missing or unreadable text gives an invalid date, which is neither before nor after any other.
 */
export function localTime(text: string | null | undefined): Date {
  const parts = /^(\d{4})[-/](\d\d?)[-/](\d\d?)(?:[T ]+(\d\d?):(\d\d?)(?::(\d\d?))?)?/.exec(text ?? '') ?? []
  const [year = NaN, month = NaN, day = NaN, hours = 0, minutes = 0, seconds = 0] = parts.slice(1).map((part) => Number(part ?? 0))
  return new Date(year, month - 1, day, hours, minutes, seconds)
}
