/*
 * Answers the requests by which a member lists unsigned contracts, reads one, has a code sent to
 * the signer's phone, enters it and hands in a signature. The steps share the contract found from
 * the call and a signing record, whose cookie getSignInfo sets. getSignInfo notes the signer in
 * that record, sendCode and checkCode look the signer up there by phone, and sign wants a checked
 * code in it before it writes to the contract. Without the record, no code is sent or checked and
 * nothing can be signed.
 */
import { contractText } from '../../data/contract-text'
import { schools } from '../../data/schools'
import { same, text } from '../../fields'
import { ok, Refusal, Reply, type Call, type Routes } from '../../topic'
import { needMember } from '../access'
import { contractRow, findContract, unsignedContracts, type Contract } from '../contracts'
import { realNameOf } from '../identity'
import { members, type Member } from '../members'
import { addCheck, checkedCode, findSigning, openSigning, type Signing } from '../signings'
import { sendCode, useCode } from '../sms'

const schoolNameOf = ({ orgDeptId }: Member): string => schools.find(({ id }) => id === orgDeptId)!.name

function needContract(call: Call) {
  const found = findContract(call)
  if (!found) throw new Refusal(500, '没有找到这份合同，请返回应用重新打开')
  return found
}

/** Who is to sign and has this phone now. Nobody else is sent a code, and no other phone counts as checked. */
function needSigner(call: Call, phone: string): { signing: Signing; signer: Member } {
  const signing = findSigning(call)
  if (!signing) throw new Refusal(500, '请重新获取验证码')
  const signers = signing.signers.map((userId) => members(call).get(userId)!)
  const signer = signers.find((member) => same(member.phone, phone))
  if (signer) return { signing, signer }
  // The last signer is the member whose contract was opened most recently, so the hint shows that
  // phone; 13600000001 would read 136****0001.
  const own = signers.at(-1)!.phone
  throw new Refusal(500, own ? `请使用签署人的手机号${own.slice(0, 3)}****${own.slice(7)}` : '签署人还没有绑定手机号，请先在应用里绑定')
}

/** It is made out anew until it is signed. */
function textOf(member: Member, contract: Contract): string {
  const text = contract.text ?? contractText(schoolNameOf(member), realNameOf(member), member, contract)
  // Signing freezes the words. The first call after signedAt is set stores the text, and later
  // calls return it even if the member's name or school has changed since.
  if (contract.signedAt) contract.text = text
  return text
}

/**
 * Looks at the form of a PNG data URL only. At least one character must follow the comma, so an
 * empty picture fails.
 */
const isPicture = (signProof: string): boolean => /^data:image\/png;base64,[\w+/]+=*$/.test(signProof)

/** Contracts on courses that a member has bought, and the web pages on which they are signed. */
export const routes: Routes = {
  'GET /api-pro/school/member/getSignContract': (call) => ok(unsignedContracts(needMember(call)).map(contractRow)),

  'POST /prod-api/crm/crmContract/getSignInfo': (call) => {
    const { member, contract } = needContract(call)
    const { signing, cookie } = openSigning(call)
    // A member who opens a contract again moves to the end and isn't listed twice: with signers
    // [4, 7], opening one for 4 gives [7, 4]. needSigner takes its hint from the last entry.
    signing.signers = [...signing.signers.filter((userId) => userId !== member.userId), member.userId]
    const data = { signContent: textOf(member, contract), signStatus: contract.signedAt ? 1 : 0 }
    return new Reply(200, { code: 0, msg: '操作成功', data }, { 'set-cookie': cookie })
  },

  'GET /prod-api/system/sms/sendCode/:phone': (call) => {
    const phone = text(call.params.phone)
    sendCode(call, phone, schoolNameOf(needSigner(call, phone).signer), '签署合同')
    return ok()
  },

  'POST /prod-api/system/sms/checkCode': (call) => {
    const phone = text(call.data.mobile)
    const { signing } = needSigner(call, phone)
    const code = text(call.data.code)
    // Its answer was lost, and it comes again.
    if (checkedCode(signing, phone) !== code) {
      useCode(call, phone, code, '签署合同')
      // Noted only after useCode has returned, so a code on which it throws leaves no check
      // behind.
      addCheck(signing, phone, code)
    }
    return { ...ok(), msg: '验证成功' }
  },

  'POST /prod-api/crm/crmContract/sign': (call) => {
    const { member, contract } = needContract(call)
    const signing = findSigning(call)
    const done = { code: 0, msg: '签约成功' }
    // Its answer was lost, and it comes again.
    if (contract.signedAt && signing?.signed.includes(contract.recordId)) return done
    // Has to come after the test for a repeat, because signing deletes the check and a repeated
    // request would get 401 here.
    if (!signing || !checkedCode(signing, member.phone)) throw new Refusal(401, '手机号验证已失效，请重新获取验证码')
    if (contract.signedAt) throw new Refusal(500, '这份合同已经签署过了')
    const signProof = text(call.data.signProof)
    if (!isPicture(signProof)) throw new Refusal(500, '签名无效，请重新书写')
    Object.assign(contract, { signProof, signedAt: Date.now() })
    // Called for its effect alone: signedAt is set by now, so the text is stored on the contract.
    textOf(member, contract)
    // One check serves one signature, and the next contract needs a new code. The recordId kept in
    // signed is what lets a repeat of this request succeed.
    signing.checks.delete(member.phone)
    signing.signed.push(contract.recordId)
    return done
  },
}
