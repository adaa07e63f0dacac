import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import { survey } from '../../data/survey'
import { ok, type Routes } from '../../topic'

const isAsked = rememberOfMember('survey', ({ surveyed }) => Boolean(surveyed))

/** What the school would like to hear from its learners. */
export const routes: Routes = {
  'GET /api-pro/school/member/surveyCatalogue': (call) => ok(isAsked(needMember(call)) ? survey : null),
}
