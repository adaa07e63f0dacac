import { promotedKinds, type PromotedKind } from '@/services/shop/promotions'
import { isRecord } from '@/utils/records'

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** What an address names: a kind by `type` and `name`, a whole one as the JSON text of `type`, or one of ours by `type` alone. */
export function kindIn({ type = '', name }: { type?: string; name?: string }): PromotedKind | undefined {
  if (type && name) return { type, name }
  const whole = parsed(type) as PromotedKind | undefined
  return isRecord(whole) && typeof whole.name === 'string' ? whole : promotedKinds.find((kind) => kind.type === type)
}
