import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { usePage } from '@/runtime'
import { activityPage } from '@/services/shop/checkout'
import type { ShopActivity } from '@/services/shop/store'
import { seckillLeft } from '@/utils/dates'

const SECKILL = 1

/** What the shop runs on the course, and how long its seckill still lasts. */
export function useCourseActivities(activities: () => ShopActivity[]) {
  const page = usePage()
  const isOpen = ref(false)
  const seckill = computed(() => activities().findLast(({ type }) => Number(type) === SECKILL))

  const dateInfo = shallowRef(seckillLeft(0))
  function step(): void {
    if (seckill.value) dateInfo.value = seckillLeft((seckill.value.time ?? 0) * 1000 - Date.now())
  }
  watch(seckill, step)
  page.every(1000, step)

  async function checkHuodong(activity: ShopActivity): Promise<void> {
    isOpen.value = false
    const target = activityPage(activity)
    if (target) await page.open(target.to, target.query)
  }

  return reactive({ preferentialList: computed(activities), seckill, dateInfo, isOpen, checkHuodong })
}
