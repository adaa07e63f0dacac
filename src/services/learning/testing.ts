import { refusedWith, unanswered } from '@/calls/refusals'

/** For unit tests: what a call makes of a reply of the school. With the code "fail" none has come. */
export function heard({ code, msg = '', data, rows }: { code?: number | string; msg?: string; data?: unknown; rows?: unknown }): unknown {
  if (code === 200) return data ?? rows
  throw code === 'fail' ? unanswered() : refusedWith(msg, code)
}
