import { whenNeeded } from '@/runtime'
import type { HomeTemplate } from '@/services/school/school-page'

/** Layouts 2 to 5. Few phones see any, so each comes only where it shows. */
const others = [() => import('./home2/Home2.vue'), () => import('./home3/Home3.vue'), () => import('./home4/Home4.vue'), () => import('./home5/Home5.vue')].map(
  (load) => ({ load, component: whenNeeded(load) }),
)

/** The layout that a template names, unless that is the first. */
export function otherLayout({ pageUrl = '' }: HomeTemplate): (typeof others)[number] | undefined {
  const [, number = 5] = /^\/views\/homes\/home([1-4])\/home\1$/.exec(pageUrl) ?? []
  return others[Number(number) - 2]
}
