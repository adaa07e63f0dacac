import { definePageStore, namePageStore, type PageStore } from '@/runtime'

/** What one page holds, under its name: a store of its own that its components share, or what its script has made by itself. */
export function registerModuleCustom<Store extends object>(name: string, module: () => Store): PageStore<Store>
export function registerModuleCustom(name: string, state: object): void
export function registerModuleCustom<Store extends object>(name: string, module: (() => Store) | object): PageStore<Store> | void {
  return typeof module === 'function' ? definePageStore(name, module as () => Store) : namePageStore(name, module)
}
