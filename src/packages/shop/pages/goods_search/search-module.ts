/*
 * Searches the shop's products by keyword and keeps popular words and products ready as
 * suggestions. The text in the field and the keyword last searched for are separate, so typing
 * alone changes neither the results nor `isNothingFound`.
 */
import { computed, ref } from 'vue'
import { usePager, useRows } from '@/page/answers'
import { toast, usePage } from '@/runtime'
import { loadMissing, shopAnswer, shopList } from '@/services/shop/answers'
import { getProductHot, getProductslist, getSearchKeyword } from '@/services/shop/store'
import { registerModuleCustom } from '@/store/page-module'

export const useSearchModule = registerModuleCustom(
  'searchModule',
  () => {
    const page = usePage()
    const searchValue = ref('')
    /** What was searched for last. */
    const keyword = ref('')

    const found = usePager(shopList(getProductslist), () => (keyword.value ? { keyword: keyword.value } : undefined))
    const hotWords = useRows(shopAnswer(getSearchKeyword))
    /** Shown as long as nothing is found. */
    const hot = useRows(shopList(getProductHot))
    // Waits for the state `end`, since rows are also missing while a search is still running.
    const isNothingFound = computed(() => !keyword.value || (found.state === 'end' && !found.rows.length))

    function search(text: string): void {
      // The keyword is set before `reset`, as the pager's getter reads it. A blank text empties it
      // too, which brings the suggestions back.
      keyword.value = searchValue.value = text.trim()
      if (!keyword.value) return void toast('请输入商品名称')
      page.scrollTo(0)
      void found.reset()
    }

    const loadSuggestions = (): void => loadMissing(hotWords, hot)
    page.onShow(loadSuggestions)

    return { searchValue, keyword, found, hotWords, hot, isNothingFound, search, loadSuggestions }
  },
)
