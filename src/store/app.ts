import { defineStore } from 'pinia'
import { computed } from 'vue'
import { useSchool } from './school'

/** What the shop's pages share beyond the session. */
export const useApp = defineStore('app', () => ({
  /** The customer-service chat; empty where the school has none. */
  chatUrl: computed(() => useSchool().orgInfo.customer_service_link ?? ''),
}))
