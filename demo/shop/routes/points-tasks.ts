/*
 * Credits 10 points the first time a member reports a task; a repeat, or a request without a task
 * id, changes nothing but is answered with the same ok.
 */
import { needMember } from '../../account/access'
import { rememberOfMember } from '../../account/members'
import { text } from '../../fields'
import { ok, type Routes } from '../../topic'
import { wallet } from '../wallet'

const REWARD = 10

const done = rememberOfMember('points tasks', (): string[] => [])

/** Tasks that bring points, each once. */
export const routes: Routes = {
  'POST /api-shop/front/user/integralSave': (call) => {
    const member = needMember(call)
    const task = text(call.data.id)
    if (task && !done(member).includes(task)) {
      done(member).push(task)
      wallet(member).points += REWARD
    }
    return ok()
  },
}
