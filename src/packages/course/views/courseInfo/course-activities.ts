/*
 * Picks the seckill out of the course's activities, counts down its time, and leads to the page of
 * an activity that is tapped.
 */
import { computed, reactive, ref } from 'vue'
import { usePage } from '@/runtime'
import { activityPage, SECKILL } from '@/services/shop/activities'
import { useTimeLeft } from '@/services/shop/countdown'
import type { ShopActivity } from '@/services/shop/products'

/** What the shop runs on the course, and how long its seckill still lasts. */
export function useCourseActivities(activities: () => ShopActivity[], renew: () => unknown) {
  const page = usePage<{ taskId: string }>()
  const isOpen = ref(false)
  // If several are running, the last in the list counts; without one the countdown gets no time.
  const seckill = computed(() => activities().findLast(({ type }) => type === SECKILL))
  const left = useTimeLeft(() => seckill.value?.time, renew)

  async function checkHuodong(activity: ShopActivity): Promise<void> {
    isOpen.value = false
    const target = activityPage(activity)
    // The page's own `taskId` is spread last and wins over one in the activity's query. An
    // activity without a page merely closes the list.
    if (target) await page.open(target.to, { ...target.query, taskId: page.query.taskId })
  }

  return reactive({ preferentialList: computed(activities), seckill, left, isOpen, checkHuodong })
}
