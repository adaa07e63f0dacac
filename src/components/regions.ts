export interface Region {
  label: string
  value: string
  children?: Region[]
}

type Option = Omit<Region, 'label' | 'children'> & { text: string; children?: Option[] }

const toRegion = ({ text, value, children }: Option): Region => ({ label: text, value, children: children?.map(toRegion) })

let table: Promise<Region[]> | undefined

/** The provinces with their cities, and those with their districts: a large table, fetched when it is first needed. */
export async function loadRegions(): Promise<Region[]> {
  table ??= import('@vant/area-data').then(({ useCascaderAreaData }) => useCascaderAreaData().map(toRegion))
  try {
    return await table
  } catch (error) {
    table = undefined
    throw error
  }
}
