import { randomUUID } from 'node:crypto'
import { needMember } from '../access'
import { contractRow, findContract, unsignedContracts } from '../contracts'
import { same, text } from '../fields'
import { members, type Member } from '../members'
import { sendCode, useCode } from '../sms'
import { ok, Refusal, remember, Reply, type Call, type Routes } from '../topic'
import { contractText } from '../data/contract-text'
import { schools } from '../data/schools'

/** What a browser has done to sign contracts. */
interface Signing {
  /** Whose contracts it has opened, the last one at the end. */
  signers: number[]
  /** Phones whose code it has entered, each for one signature. */
  checked: string[]
  /** The records that it has signed. */
  signed: string[]
}

/** By the cookie that ties a browser's calls together. */
const signings = remember('signings', () => new Map<string, Signing>())

const cookieOf = ({ headers }: Call): string => /(?:^|; )signing=([\w-]+)/.exec(headers.cookie ?? '')?.[1] ?? ''

const schoolNameOf = ({ orgDeptId }: Member): string => schools.find(({ id }) => id === orgDeptId)!.name

function needContract(call: Call) {
  const found = findContract(call)
  if (!found) throw new Refusal(500, '没有找到这份合同，请返回应用重新打开')
  return found
}

/** Who is to sign and has this phone now. Nobody else is sent a code, and no other phone counts as checked. */
function needSigner(call: Call, phone: string): { signing: Signing; signer: Member } {
  const signing = signings(call).get(cookieOf(call))
  if (!signing) throw new Refusal(500, '请返回应用重新打开合同')
  const signers = signing.signers.map((userId) => members(call).get(userId)!)
  const signer = signers.find((member) => same(member.phone, phone))
  if (signer) return { signing, signer }
  const own = signers.at(-1)!.phone
  throw new Refusal(500, own ? `请使用签署人的手机号${own.slice(0, 3)}****${own.slice(7)}` : '签署人还没有绑定手机号，请先在应用里绑定')
}

const isPicture = (signProof: string): boolean => /^data:image\/png;base64,[\w+/]+=*$/.test(signProof)

/** Contracts on courses that a member has bought, and the web pages on which they are signed. */
export const routes: Routes = {
  'GET /api-pro/school/member/getSignContract': (call) => ok(unsignedContracts(needMember(call)).map(contractRow)),

  'POST /prod-api/crm/crmContract/getSignInfo': (call) => {
    const { member, contract } = needContract(call)
    const known = signings(call).get(cookieOf(call))
    const id = known ? cookieOf(call) : randomUUID()
    const signing: Signing = known ?? { signers: [], checked: [], signed: [] }
    signing.signers = [...signing.signers.filter((userId) => userId !== member.userId), member.userId]
    signings(call).set(id, signing)
    const data = { signContent: contractText(schoolNameOf(member), member, contract), signStatus: contract.signedAt ? 1 : 0 }
    return new Reply(200, { code: 0, msg: '操作成功', data }, { 'set-cookie': `signing=${id}; Path=/; HttpOnly; SameSite=Lax` })
  },

  'GET /prod-api/system/sms/sendCode/:phone': (call) => {
    const phone = text(call.params.phone)
    sendCode(call, phone, schoolNameOf(needSigner(call, phone).signer))
    return ok()
  },

  'POST /prod-api/system/sms/checkCode': (call) => {
    const phone = text(call.data.mobile)
    const { signing } = needSigner(call, phone)
    useCode(call, phone, text(call.data.code))
    signing.checked.push(phone)
    return { ...ok(), msg: '验证成功' }
  },

  'POST /prod-api/crm/crmContract/sign': (call) => {
    const { member, contract } = needContract(call)
    const signing = signings(call).get(cookieOf(call))
    const done = { code: 0, msg: '签约成功' }
    // Its answer was lost, and it comes again.
    if (contract.signedAt && signing?.signed.includes(contract.recordId)) return done
    if (!signing?.checked.includes(member.phone)) throw new Refusal(401, '请先验证签署人的手机号')
    if (contract.signedAt) throw new Refusal(500, '这份合同已经签署过了')
    const signProof = text(call.data.signProof)
    if (!isPicture(signProof)) throw new Refusal(500, '签名无效，请重新书写')
    Object.assign(contract, { signProof, signedAt: Date.now() })
    signing.checked = signing.checked.filter((phone) => phone !== member.phone)
    signing.signed.push(contract.recordId)
    return done
  },
}
