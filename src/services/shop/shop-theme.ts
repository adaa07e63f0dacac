import { globalData } from '@/store/global-data'

const colors: Record<string, string> = {
  theme1: '#FF3A3A',
  theme2: '#F96725',
  theme3: '#21D398',
  theme4: '#0066FF',
  theme5: '#FE6F8F',
}

/** The colour of the shop's theme, for title bars; nothing for a theme without one. */
export const setThemeColor = (): string | undefined => colors[globalData.theme]
