import { ref } from 'vue'
import { orNothing, requestShop } from '@/calls'
import { globalData } from '@/store/global-data'

/** Of the shop's theme; one without pictures of its own has those of the first. */
export const themeNumber = (): string => /^theme([1-5])$/.exec(globalData.theme)?.[1] ?? '1'

/** Where a picture of the shop's theme lies; empty until the shop has told where it keeps them. */
export function useThemePictures(): (name: string, ending?: string) => string {
  const host = ref('')
  void requestShop.get<string>('misc/getImageDomain', {}, { quiet: true }).then((address) => (host.value = address), orNothing)
  return (name, ending = 'jpg') => host.value && `${host.value}/veltoimage/change/${name}/${name}${themeNumber()}.${ending}`
}
