/** The accent colour of each theme that a school's home template can name; `theme.css` holds the rest of the theme. */
export const themeColors = {
  'blue-theme-color': '#2090FE',
  'blue-zh-theme-color': '#2090FE',
  'red-theme-color': '#E5484D',
  'green-theme-color': '#12A672',
  'orange-theme-color': '#F5781E',
  'purple-theme-color': '#7C5CFC',
} as const

/** The accent colour for a theme name from the service; an unknown name keeps the app's own blue. */
export function themeColor(themeName: string): string {
  return (themeColors as Record<string, string>)[`${themeName}-theme-color`] ?? themeColors['blue-theme-color']
}
