import { navigation, type Page, type PagePath, type QueryInput } from '@/runtime'

/** A page that is done leads to the one at `path`: back to it where it has come from there, else that one takes its place. */
export const giveWay = (page: Pick<Page, 'back' | 'replace'>, path: PagePath, query?: QueryInput): Promise<boolean> =>
  navigation.beneath() === path ? page.back() : page.replace(path, query)
