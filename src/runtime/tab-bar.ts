import { reactive } from 'vue'

/** The bar below the tab pages. It stays as it was last left, also while it isn't drawn. */
export const tabBar = reactive({
  visible: true,
  selectedColor: 'var(--color-main-strong)',
})
