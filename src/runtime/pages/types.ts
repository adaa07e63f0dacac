import type { Component } from 'vue'

export interface BarButton {
  text: string
  color?: string
  /** A CSS length. */
  fontSize?: string
}

/** How the runtime draws the frame around a page. */
export interface WindowStyle {
  /** Text of the system title bar. */
  title: string
  /** "system": the runtime draws a title bar; "custom": the page draws its own, or none. */
  bar: 'system' | 'custom'
  /** Colours the title and the status bar. */
  textStyle: 'black' | 'white'
  barColor: string
  buttons: BarButton[]
}

export interface PageDefinition extends WindowStyle {
  /** With a leading "/". */
  path: string
  tab: boolean
  /** Fetches the page's own chunk. */
  component: () => Promise<{ default: Component }>
}

export interface TabItem {
  path: string
  label: string
  /** Path data of the plain and of the selected icon, on a grid of 24 by 24. */
  icon: string
  selectedIcon: string
}
