import { agreementsOf } from './agreements'
import { rememberOfMember, type Member } from './members'

/** As on the identity card. Who was there before the school started began with their own name as their nickname. */
export const identityOf = rememberOfMember('identity', ({ identity, nickname: name = '' }) => identity ?? { name, cardNumber: '' })

/** Empty while nobody knows it: what members call themselves binds nobody. */
export const realNameOf = (member: Member): string =>
  identityOf(member).name || (agreementsOf(member).find(({ papers }) => papers.signature)?.papers.signature?.signer.name ?? '')
