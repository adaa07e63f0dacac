import { h, type FunctionalComponent } from 'vue'
import { quietLine, whenNeeded } from '@/runtime'
import type { Banner } from '@/services/school/school-page'
import BannerPicture from './BannerPicture.vue'

interface Shown {
  banners: Banner[]
  onDrawn: (ratio: string) => void
}

/** The first slide stands there until what moves them has come, which the first screen doesn't wait for. */
const FirstSlide: FunctionalComponent<Shown> = ({ banners: [banner], onDrawn }, { slots }) =>
  h('div', slots.default?.() ?? (banner && h(BannerPicture, { banner, number: 1, onDrawn })))

export const Slides = whenNeeded(() => quietLine().then(() => import('./BannerSlides.vue')), { beside: true, meanwhile: FirstSlide })
