/// <reference types="vite/client" />
import type CustomContainer from '@/components/container/CustomContainer.vue'
import type PageLink from '@/components/PageLink.vue'

declare module 'vue' {
  interface HTMLAttributes {
    popover?: 'auto' | 'manual'
  }
  interface GlobalComponents {
    CustomContainer: typeof CustomContainer
    PageLink: typeof PageLink
  }
}
