import { ref } from 'vue'
import { orNothing, requestShop } from '@/calls'
import { globalData } from '@/store/global-data'

/** The last theme has no pictures: its pages keep their own colour. */
const ownNumber = (): string | undefined => /^theme([1-5])$/.exec(globalData.theme)?.[1]

/** Of the pictures that posters are drawn on, which can't do without: those of the usual theme where the shop's has none. */
export const posterNumber = (): string => ownNumber() ?? '4'

/** Where a picture of the shop's theme lies; empty where it has none, and until the shop has told where it keeps them. */
export function useThemePictures(): (name: string, ending?: string) => string {
  const host = ref('')
  void requestShop.get<string>('misc/getImageDomain', {}, { quiet: true }).then((address) => (host.value = address), orNothing)
  return (name, ending = 'jpg') => {
    const number = ownNumber()
    return host.value && number ? `${host.value}/veltoimage/change/${name}/${name}${number}.${ending}` : ''
  }
}
