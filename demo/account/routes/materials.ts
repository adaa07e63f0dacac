/*
 * Gives a member one row for each known form, in the order in which the forms are listed, after
 * contractId has been looked up among that member's contracts.
 */
import { materials } from '../../data/forms'
import { ok, type Routes } from '../../topic'
import { needMember } from '../access'
import { materialRow, neededContract } from '../materials'

/** The forms that contracts ask for. */
export const routes: Routes = {
  'POST /api-pro/school/member/material/getForm': (call) => {
    const member = needMember(call)
    const contract = neededContract(member, call.data.contractId)
    return ok(materials.map((form) => materialRow(member, contract, form)))
  },
}
