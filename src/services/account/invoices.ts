import { change, endpoint, type Params } from '@/calls'
import { sendOnce } from '@/page'
import { sameId, type Id } from '@/utils/ids'

export const INVOICES_CHANGED = 'invoicesChanged'

/** The invoice for a paid course order; each such order has one, applied for or not. */
export interface Invoice {
  /** The application. */
  id?: Id | null
  orderId: Id
  orderNo: string
  /** What is invoiced, too. */
  orderMoney: number | string
  orderCreateTime: string
  /** One of `INVOICE`; others count as cancelled. */
  applyStatus: number
  createTime?: string | null
  invoiceTime?: string | null
  sendTime?: string | null
  expressCompany?: string | null
  expressNum?: string | null
  /** 1: an ordinary one. */
  invoiceType?: number | null
  /** 1: to a person. */
  openType?: number | null
  name?: string | null
  companyName?: string | null
  /** 1: for the training. */
  details?: number | null
  addressee?: string | null
  consigneeAddress?: string | null
  phone?: string | null
}

export const INVOICE = { none: 0, asked: 1, issued: 2, sent: 3, cancelled: 4 } as const

export const invoiceStates = [
  { value: INVOICE.none, label: '未申请' },
  { value: INVOICE.asked, label: '待开票' },
  { value: INVOICE.issued, label: '已开票' },
  { value: INVOICE.sent, label: '已寄送' },
  { value: INVOICE.cancelled, label: '已取消' },
]

export const invoiceState = ({ applyStatus }: Invoice): string => (invoiceStates[applyStatus] ?? invoiceStates[INVOICE.cancelled]!).label

export const invoiceTypes: Record<number, string> = { 1: '增值税普通发票', 2: '增值税专用发票' }

/** Those of all orders, or of one. */
export const getInvoice = endpoint<Invoice[]>('GET', '/api-pro/school/member/invoice/list', {
  reads: { applyStatus: 'number', invoiceType: 'number', openType: 'number', details: 'number' },
})

export const PERSON = '1'
export const BY_MAIL = '1'

/** What an application is filled in with; each begins empty. */
export const newApplication = () => ({
  invoiceType: '',
  radio: PERSON,
  strName: '',
  companyName: '',
  companyNumber: '',
  strMsg: '',
  state: BY_MAIL,
  strPerson: '',
  province: '',
  city: '',
  area: '',
  textarea: '',
  strMobile: '',
})

export type Application = ReturnType<typeof newApplication>

const postApplication = change('POST', '/api-pro/school/member/invoice/apply', { isPrivate: true })

export const applyInvoice = (application: Params, { orderNo }: Pick<Invoice, 'orderNo'>): Promise<void> =>
  sendOnce(['invoice', orderNo], {
    send: () => postApplication(application),
    async look() {
      // The service also finds numbers that only hold this one.
      const invoice = (await getInvoice({ orderNo }, { noLoading: true }))?.find((row) => sameId(row.orderNo, orderNo))
      return Number(([INVOICE.asked, INVOICE.issued, INVOICE.sent] as (number | undefined)[]).includes(invoice?.applyStatus))
    },
    before: 0,
    content: application,
    former: '上次的申请已提交，请先查看',
  })

export const cancelInvoice = change('POST', '/api-pro/school/member/invoice/cancel', { repeats: true })
