import { defineStore } from 'pinia'
import { computed } from 'vue'
import { field, useFields } from './fields'
import { useSchool } from './school'

/** What the shop's pages share beyond the session. */
export const useApp = defineStore('app', () => {
  const { productType, setProductType } = useFields({
    /** "normal" for an ordinary product; only that one can be picked up or paid with points. */
    productType: field('normal'),
  })

  return {
    productType,
    PRODUCT_TYPE: setProductType,
    /** The customer-service chat; empty where the school has none. */
    chatUrl: computed(() => useSchool().orgInfo.customer_service_link ?? ''),
  }
})
