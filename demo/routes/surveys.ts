import { needMember } from '../access'
import { rememberOfMember } from '../members'
import { ok, type Routes } from '../topic'
import { survey } from '../data/survey'

const isAsked = rememberOfMember('survey', ({ surveyed }) => Boolean(surveyed))

/** What the school would like to hear from its learners. */
export const routes: Routes = {
  'GET /api-pro/school/member/surveyCatalogue': (call) => ok(isAsked(needMember(call)) ? survey : null),
}
