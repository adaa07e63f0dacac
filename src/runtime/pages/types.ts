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

export type ShareTarget = 'chat' | 'timeline'

export interface ShareCard {
  title: string
  imageUrl: string
  /** The address that a card in a chat opens, below the app's base. */
  path: string
  /** The timeline opens the shared page itself, with this query. */
  query?: string
}

/** What the phone shares when the person shares a page. Undefined where it can't be shared. */
export type ToShare = (to: ShareTarget) => ShareCard | undefined

/** What stands in the bar above a page that draws no head of its own. */
export interface WindowStyle {
  title: string
  buttons: BarButton[]
}

export interface PageDefinition extends WindowStyle {
  /** With a leading "/". */
  path: string
  tab: boolean
  /** Of that bar, where it isn't white; its words are in the colour for coloured grounds. */
  barColor?: string
  share?: ToShare
  /** It shows nothing to guests. */
  forMembers?: boolean
  /** A class for all that the page draws, and for what it lays over itself. */
  colors?: () => string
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
