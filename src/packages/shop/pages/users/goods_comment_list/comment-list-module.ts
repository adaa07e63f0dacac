/*
 * Lists a product's reviews page by page, filtered by rating, beside the figures for all of its
 * reviews. `type` is the shared filter: the pager's getter and its request read it, and the tabs
 * carry its values. The figures come from a request of their own, so the tabs can stand there
 * before it is answered.
 */
import { computed, ref } from 'vue'
import { useAnswer, usePager } from '@/page/answers'
import { usePage } from '@/runtime'
import { loadMissing, shopAnswer, shopList } from '@/services/shop/answers'
import { getReplyConfig, getReplyList } from '@/services/shop/store'
import { registerModuleCustom } from '@/store/page-module'
import type { Id } from '@/utils/ids'
import { Mul } from '@/utils/money'

export const useCommentListModule = registerModuleCustom('commentListModule', () => {
  const page = usePage<{ productId: Id }>()
  const { productId = '' } = page.query
  /** 0 all, 1 good, 2 medium, 3 poor. */
  const type = ref(0)

  const counts = useAnswer(shopAnswer(() => getReplyConfig(productId)))
  const reviews = usePager(
    shopList((params) => {
      // A request for reviews also fetches the counts if they are missing, so they get another
      // chance after a failure.
      loadMissing(counts)
      return getReplyList(productId, { ...params, type: type.value })
    }),
    () => ({ type: type.value }),
    { covers: true, pageSize: 20 },
  )

  const tabs = computed(() => {
    const { sumCount, goodCount, inCount, poorCount } = counts.data ?? {}
    // The position of an entry is its `type`: 中评 stands at 2. Another order here would filter by
    // the wrong rating.
    return Object.entries({ 全部: sumCount, 好评: goodCount, 中评: inCount, 差评: poorCount }).map(([name, count], value) => ({
      label: count === undefined ? name : `${name}(${count})`,
      value,
    }))
  })
  const stars = computed(() => {
    const { sumCount = 0, replyStar = 0 } = counts.data ?? {}
    // The stars are a sum over all reviews: 14 stars from 3 reviews give 4.67, rounded to 5.
    // Without reviews it is 3, which also avoids dividing by zero.
    return sumCount ? Math.round(replyStar / sumCount) : 3
  })
  const goodShare = computed(() => Mul(counts.data?.replyChance, 100))

  function load(): void {
    void counts.load()
    void reviews.next()
  }

  return { type, reviews, counts, tabs, stars, goodShare, load }
})
