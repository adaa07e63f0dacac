/// <reference types="vite/client" />
import type CustomContainer from '@/components/container/CustomContainer.vue'
import type MainButton from '@/components/MainButton.vue'
import type NavigationBar from '@/components/NavigationBar.vue'
import type NoRows from '@/components/NoRows.vue'
import type PageFoot from '@/components/PageFoot.vue'
import type PagedList from '@/components/PagedList.vue'
import type PageLink from '@/components/PageLink.vue'
import type RichText from '@/components/RichText.vue'
import type WebView from '@/runtime/WebView.vue'

/**
 * The imports make this file a module, so without `declare global` the interface would be a local
 * one and `window` would not know the property.
 */
declare global {
  interface Window {
    /**
     * Optional because not every browser has it: the type forces a check before it is constructed.
     */
    CloseWatcher?: new () => EventTarget & { destroy(): void }
  }
}

declare module 'vue' {
  interface HTMLAttributes {
    popover?: 'auto' | 'manual'
  }
  // Only types for the templates. At run time the components exist because `main.ts` registers
  // them under the same names, so a new one has to be added in both places.
  interface GlobalComponents {
    CustomContainer: typeof CustomContainer
    MainButton: typeof MainButton
    NavigationBar: typeof NavigationBar
    NoRows: typeof NoRows
    PageFoot: typeof PageFoot
    PagedList: typeof PagedList
    PageLink: typeof PageLink
    RichText: typeof RichText
    WebView: typeof WebView
  }
}
