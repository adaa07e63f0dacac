import { promotedKinds, type PromotedKind } from '@/services/shop/promoted-products'
import { readJson } from '@/utils/json'
import { isRecord } from '@/utils/records'

/** What an address names: a kind by `type` and `name`, a whole one as the JSON text of `type`, or one of ours by `type` alone. */
export function kindIn({ type = '', name }: { type?: string; name?: string }): PromotedKind | undefined {
  if (type && name) return { type, name }
  const whole = readJson<PromotedKind>(type)
  return isRecord(whole) && typeof whole.name === 'string' ? whole : promotedKinds.find((kind) => kind.type === type)
}
