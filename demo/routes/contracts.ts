import { needMember } from '../access'
import { contractRow, unsignedContracts } from '../contracts'
import { ok, type Routes } from '../topic'

/** Contracts on courses that a member has bought. */
export const routes: Routes = {
  'GET /api-pro/school/member/getSignContract': (call) => ok(unsignedContracts(needMember(call)).map(contractRow)),
}
