/*
 * Turns Vant's area data into the tree that the shop's pages choose from, and flattens it once at
 * load into a list in which districts are looked up.
 */
import { useCascaderAreaData } from '@vant/area-data'
import { number } from '../fields'

export interface District {
  province: string
  city: string
  district: string
  cityId: number
}

const provinces = useCascaderAreaData()

/** The country as the shop's calls tell it. */
export const regionTree = provinces.map((province) => ({
  name: province.text,
  child: province.children?.map((city) => ({
    name: city.text,
    child: city.children?.map((district) => ({ name: district.text, cityId: number(district.value) })),
  })),
}))

/**
 * A province or city without children adds nothing here instead of failing.
 */
const districts = regionTree.flatMap((province) =>
  (province.child ?? []).flatMap((city) =>
    (city.child ?? []).map(({ name, cityId }): District => ({ province: province.name, city: city.name, district: name, cityId })),
  ),
)

export const districtById = (id: number): District | undefined => districts.find(({ cityId }) => cityId === id)

/**
 * The district's name alone wouldn't do, as different cities have districts of the same name.
 */
export const districtByNames = (province: string, city: string, district: string): District | undefined =>
  districts.find((known) => known.province === province && known.city === city && known.district === district)
