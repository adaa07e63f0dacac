import { downloadPlugin } from '@/runtime/download-plugin'
import { androidEngine } from './android-engine'
import type { Engine } from './engine'
import { iosEngine } from './ios-engine'

/** Undefined on a phone without the plugin, or with one that takes no sessions: lessons then come as plain files. */
export function downloadEngine(): Engine | undefined {
  const plugin = downloadPlugin()
  if (!plugin || !('ios' in plugin ? plugin.ios : plugin.android).setSdkSid) return undefined
  return 'ios' in plugin ? iosEngine(plugin.ios) : androidEngine(plugin.android)
}
