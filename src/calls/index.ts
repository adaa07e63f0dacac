export { asMember } from './as-member'
export { begunBy } from './begun-by'
export { change } from './change'
export { datedRows } from './dated-rows'
export { callGate } from './gate'
export { innerRows } from './inner-rows'
export { CHANGED_LATE } from './left-pages'
export { createOutbox, tellOfNoRoom } from './outbox'
export { readAs, readReply, type Reads } from './reads'
export {
  DROPPED,
  ifGone,
  ifRefused,
  isAccountGone,
  isLoginCode,
  isLoginDue,
  isRefusal,
  isRefused,
  isUnanswered,
  orNothing,
  outcomeOf,
  refusalText,
  refuse,
  tell,
  UNANSWERED,
  unanswered,
  unclear,
  type Outcome,
  type Refusal,
} from './refusals'
export { endpoint, request, totalOf, type Endpoint, type EndpointCall, type Flags, type Params, type Reply } from './request'
export { requestShop, tellShop, type ShopReply } from './request-shop'
export { secure } from './secure-link'
export { getServerUrl, NO_ANSWER, reload } from './server'
export { shopRecord, shopRows, type ShopCall } from './shop-answers'
export { BACK_URL, toLogin, toLoginFrom } from './to-login'
export { isActive, isRenewalDue, renewSession, storedToken, storeTokenSet, tokenReads, type LoginAnswer } from './tokens'
export { uploadIcon, uploadImage, uploadImageOne } from './upload-image'
