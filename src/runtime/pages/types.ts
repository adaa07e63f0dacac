import type { Component } from 'vue'

/** The app adds the paths of its pages and of its tabs, so that a mistyped address doesn't compile. */
// oxlint-disable-next-line typescript/no-empty-interface
export interface PageRegistry {}

export type PagePath = PageRegistry extends { page: infer Path extends string } ? Path : string
export type TabPath = PageRegistry extends { tab: infer Path extends string } ? Path : string
/** A page as the code names it, with an encoded query or without one. */
export type PageAddress = PagePath | `${PagePath}?${string}`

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
  /** It shows nothing to guests. */
  forMembers?: boolean
  /** A class for all that the page draws, and for what it lays over itself. */
  colors?: string
  /** Fetches the page's own chunk. */
  component: () => Promise<{ default: Component }>
}

export interface TabItem {
  path: TabPath
  label: string
  /** Path data of the plain and of the selected icon, on a grid of 24 by 24. */
  icon: string
  selectedIcon: string
}
