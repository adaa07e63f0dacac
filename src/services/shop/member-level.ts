import { shopRows } from '@/calls'

/** The experience from which on members have it. */
export interface MemberLevel {
  experience: number
}

/** The lowest first. */
export const getlevelInfo = shopRows<MemberLevel>('user/getlevelInfo', { experience: 'number' })

export interface ExperienceRecord {
  title: string
  createTime: string
  /** 1 for what was gained. */
  type: number
  experience: number
}

export const getlevelExpList = shopRows<ExperienceRecord>('user/getlevelExpList', { type: 'number' })

/**
 * How far a member has come among the levels, whose points stand in the middle of equal shares of a track: the highest level
 * reached, if any, and the width of the bar in percent.
 */
export function levelProgress(levels: MemberLevel[], experience: number): { current?: number; widthLen: number } {
  const reached = levels.filter((level) => level.experience <= experience)
  const current = reached.at(-1)?.experience
  if (current === undefined) return { widthLen: 0 }
  const span = (levels[reached.length]?.experience ?? current) - current || 1
  const widthLen = ((reached.length - 0.5 + (experience - current) / span) / levels.length) * 100
  return { current, widthLen: Math.min(100, widthLen) }
}
