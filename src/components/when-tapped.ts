import type { Component } from 'vue'
import { whenNeeded } from '@/runtime'
import PartOnItsWay from './PartOnItsWay.vue'

/** What a tap brings: a layer, with `v-model:show`, or what lies in one. The learner sees that it is on its way, or that it didn't come. */
export const whenTapped = <Part extends Component>(load: () => Promise<{ default: Part }>): Part => whenNeeded(load, { meanwhile: PartOnItsWay })
