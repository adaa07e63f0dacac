export const isMobile = (phone: string): boolean => /^1[3-9]\d{9}$/.test(phone)

/** Where somebody can be called: a landline will do. */
export const isPhone = (phone: string): boolean => /^\d{7,11}$/.test(phone)

/** A phone's number without what people write into it: the country, blanks, hyphens, and marks that nobody sees. */
export function bareNumber(written: string): string {
  const number = written.replace(/[\s\p{Cf}]/gu, '').replace(/^(?:\+|00)86-?|^86-?(?=1.{10})/, '')
  return /^1[3-9]/.test(number) ? number.replace(/\p{Pd}/gu, '') : number
}

/** What somebody signs in with: the number of their phone, however it is written, or a name as it stands. */
export function accountIn(typed: string): string {
  const number = bareNumber(typed)
  return isMobile(number) ? number : typed.trim()
}

/** Why a new password is refused; an empty text when it is good. */
export function passwordFault(password: string): string {
  if (password.length < 8 || password.length > 20) return '密码规则为8-20位字母加数字'
  return [/[a-z]/, /[A-Z]/, /\d/].every((kind) => kind.test(password)) ? '' : '输入密码必须包含大小写和数字'
}

export function phoneFault(phone: string): string {
  if (!phone) return '请填写手机号码'
  return isMobile(phone) ? '' : '请输入正确的手机号码'
}

export function codeFault(code: string): string {
  if (!code) return '请填写验证码'
  return /^\w+$/.test(code) ? '' : '请输入正确的验证码'
}

/** After a call whose answer was lost: it may have worked. */
export const MAY_BE_SPENT = '没有收到答复，验证码可能已用过，请重新获取'
