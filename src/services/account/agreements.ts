import { change, endpoint, type Reads } from '@/calls'
import type { Id } from '@/utils/ids'

/** The member has signed an agreement, has applied to study a course anew, or has asked about one. With the id of the course whose agreement is signed. */
export const AGREEMENTS_CHANGED = 'updateInfo'

/** The tabs of the list of agreements, as `active` in its address. */
export const AGREEMENT_TABS = { toSign: 1, signed: 0 } as const

/** What a row of that list is about. */
export const ROW_TYPES = { agreement: 1, contract: 2 } as const

/** What the page of an agreement shows, as `type` in its address: an order's, to be signed, or a signed one. */
export const AGREEMENT_VIEWS = { toSign: 0, signed: 1 } as const

/** Opens an agreement's page. Once signed, it has a `treatyId`. */
export const agreementQuery = (orderId?: Id, treatyId?: Id | null) =>
  treatyId ? { orderId, type: AGREEMENT_VIEWS.signed, treatyId } : { orderId, type: AGREEMENT_VIEWS.toSign }

/** The order of a course as its agreement tells it. */
export interface AgreementOrder {
  orderId: Id
  courseId: Id
  productName: string
  payTime?: string
  createTime?: string
  /** Empty: it never expires. */
  validEndTime?: string | null
}

/** What the member has signed, and what has become of their wish to study the course anew. */
export interface Signature {
  treatyId: Id
  orderId?: Id
  name: string
  cardNumber?: string | null
  phonenumber: string
  createTime: string
  /** 2: for a course that is studied anew. */
  treatyType?: number
  /** Of the application: 1 under review, 2 refused, 3 granted; anything else: there is none. */
  status?: number | null
}

/** Whose agreement it is. */
export interface Signer {
  userName: string
  cardNumber?: string | null
  province?: string | null
  city?: string | null
  area?: string | null
}

/** An agreement or a contract on a course that the member has bought. */
export interface AgreementItem {
  title?: string
  /** Of an agreement. */
  agreementEndTime?: string | null
  /** 1: the member may apply to study the course anew. */
  isReSign?: number
  agreement?: Signature
  member?: Signer
  orderDetailVo?: Pick<AgreementOrder, 'orderId' | 'productName' | 'payTime'>
  /** Of a contract. */
  contractName?: string
  contractId?: Id
  templateId?: Id
  recordId?: Id
  productName?: string
  signTime?: string
}

export interface AgreementLists {
  agreementList: AgreementItem[]
  contractList: AgreementItem[]
}

export interface ListedAgreement extends AgreementItem {
  /** One of `ROW_TYPES`. */
  type: number
}

/** Both as one list, agreements first. */
export const listed = ({ agreementList, contractList }: Partial<AgreementLists> = {}): ListedAgreement[] => [
  ...(agreementList ?? []).map((item) => ({ ...item, type: ROW_TYPES.agreement })),
  ...(contractList ?? []).map((item) => ({ ...item, type: ROW_TYPES.contract })),
]

export interface AgreementText {
  title: string
  /** HTML */
  detail: string
}

/** A signed agreement with all that belongs to it. */
export interface SignedAgreement {
  agreement: AgreementText
  memberAgreement: Signature & {
    /** Addresses of the pictures that came with the application, joined by commas. */
    certificate?: string | null
  }
  member?: Signer
  order?: AgreementOrder
  /** To study the course anew. */
  application?: { phonenumber: string; cardNumber?: string; examArea: string; createTime: string } | null
}

const signature: Reads<Signature> = { treatyType: 'number', status: 'number' }
const lists: Reads<AgreementLists> = { agreementList: [{ isReSign: 'number', agreement: signature }], contractList: 'list' }

/** Those that wait for the member's signature. */
export const getUnSignAgreementInfo = endpoint<AgreementLists>('GET', '/api-pro/school/member/agreement/getUnSignAgreementInfo', { reads: lists })
export const getAgreementInfo = endpoint<AgreementLists>('GET', '/api-pro/school/member/agreement/getAgreementInfo', { reads: lists })
/** Of an order: what is to be signed, or the signed agreement. */
export const getAgreementById = endpoint<SignedAgreement | { agreement: AgreementText; order: AgreementOrder; memberAgreement?: undefined }>(
  'GET',
  '/api-pro/school/member/agreement/getAgreementById',
  { reads: { memberAgreement: signature }, needed: 'agreement' },
)
export const selectAgreement = endpoint<SignedAgreement>('GET', '/api-pro/school/member/agreement/selectAgreement', {
  reads: { memberAgreement: signature },
  needed: 'agreement',
})
export const signAgreement = change<Signature>('GET', '/api-pro/school/member/agreement/signAgreement', { repeats: true, isPrivate: true })
export const reSignAgreement = change('POST', '/api-pro/school/member/agreement/reSignAgreement', { repeats: true })

/** Compared as texts: a bare date is over on that very day, and so is an agreement without an end. */
export const isOver = ({ agreementEndTime }: AgreementItem, today: string): boolean => !(today < (agreementEndTime ?? ''))

/** To study the course anew. */
export const hasApplied = (signature?: Signature): boolean => (signature?.status ?? 0) > 0

/** Until when the order's course can be studied. */
export const validityOf = ({ validEndTime }: Pick<AgreementOrder, 'validEndTime'>): string => validEndTime || '永久生效'
