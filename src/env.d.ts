/// <reference types="vite/client" />
import type CustomContainer from '@/components/container/CustomContainer.vue'
import type NavigationBar from '@/components/NavigationBar.vue'
import type PageLink from '@/components/PageLink.vue'

declare module 'vue' {
  interface HTMLAttributes {
    popover?: 'auto' | 'manual'
  }
  interface GlobalComponents {
    CustomContainer: typeof CustomContainer
    NavigationBar: typeof NavigationBar
    PageLink: typeof PageLink
  }
}
