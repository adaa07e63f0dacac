import { remember } from '../topic'

export interface Trial {
  name: string
  phone: string
  remark: string
  time: string
}

/** Who would like to try the platform for a school of their own, the newest first. */
export const trials = remember('trials', (): Trial[] => [])
