import { forMember, handedOver, handOver, useAnswer, type Loaded } from '@/page'
import { usePage, type Page } from '@/runtime'
import { useSession } from '@/store/session'
import { filled } from '@/utils/given'
import type { Id } from '@/utils/ids'
import { readJson } from '@/utils/json'
import { agreementQuery, AGREEMENTS_CHANGED, selectAgreement, type AgreementItem, type AgreementOrder, type SignedAgreement } from './agreements'

/** Who has signed it, and for which order. */
interface Known extends Pick<SignedAgreement, 'memberAgreement' | 'member'> {
  order?: Partial<AgreementOrder>
}

const HANDED = 'agreement'

/**
 * Tells the pages of a signed agreement what the school may answer them no more. The number of an identity card has no place in
 * an address, nor on a phone that others use: only this tab keeps it.
 */
export const handOverAgreement = (known: Known): void => handOver(HANDED, forMember(known.memberAgreement.treatyId), known)

/** To sign it, or to read what was signed. */
export function openAgreement(page: Page, { agreement, member, orderDetailVo: order }: AgreementItem): Promise<boolean> {
  if (agreement) handOverAgreement({ memberAgreement: agreement, member, order })
  return page.open('/packages/me/views/agreement/agreementSign/agreementSign', agreementQuery(order?.orderId, agreement?.treatyId))
}

function complete(answer: SignedAgreement, treatyId?: Id): SignedAgreement {
  const known = readJson<Partial<SignedAgreement>>(handedOver(HANDED, forMember(treatyId))) ?? {}
  return {
    ...answer,
    memberAgreement: { ...known.memberAgreement!, ...filled(answer.memberAgreement) },
    member: { ...known.member!, ...filled(answer.member) },
    order: { ...known.order!, ...filled(answer.order) },
  }
}

/** The signed agreement that the page was opened with. The page that it makes closes where the member has none. */
export function useSignedAgreement({ covers } = { covers: true }): Loaded & { data: SignedAgreement | undefined } {
  const { treatyId } = usePage<{ treatyId: string }>().query
  const session = useSession()
  return useAnswer(
    async (params, flags) => complete(await selectAgreement(params, flags), treatyId),
    () => ({ userId: session.uid, treatyId }),
    { covers, renewedBy: [AGREEMENTS_CHANGED] },
  )
}

export const signerFacts = ({ member, memberAgreement: own }: SignedAgreement) => [
  { label: '用户账号', value: member?.userName ?? useSession().userInfo.realName },
  { label: '真实姓名', value: own.name },
  { label: '身份证号', value: own.cardNumber },
  { label: '联系方式', value: own.phonenumber },
]
