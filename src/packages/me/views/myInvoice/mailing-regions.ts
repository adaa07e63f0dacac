import { loadRegions, type Region } from '@/components/regions'

/** Where the school mails invoices: its own table, whose names it prints on the letters. */

const places: Record<string, string[]> = {
  台湾: ['台北', '高雄', '基隆', '台中', '台南', '新竹', '嘉义', '宜兰', '桃园', '苗栗', '彰化', '南投', '云林', '屏东', '台东', '花莲', '澎湖'],
  香港: ['香港岛', '九龙', '新界'],
  澳门: ['澳门半岛', '氹仔岛', '路环岛', '路氹城'],
  钓鱼岛: ['钓鱼岛'],
}

const renamed: Record<string, string> = { 那曲市: '那曲地区', 省直辖县: '省直辖县级行政区划' }

/** Only names leave the page, so they stand for the regions here. */
const region = (label: string, children?: Region[]): Region => ({ label, value: label, children })

/** Who lives where there are no districts chooses the city once more. */
const city = (label: string, districts: Region[] = []): Region =>
  region(label, districts.length ? districts.map((district) => region(district.label)) : [region(label)])

function province({ label, children = [] }: Region): Region {
  const cities = children.map((own) => city(own.label === label ? '市辖区' : (renamed[own.label] ?? own.label), own.children))
  const place = cities.findIndex((own) => own.label === '临沂市')
  if (place >= 0) cities.splice(place, 0, city('莱芜市'))
  return region(label, cities)
}

export async function loadMailingRegions(): Promise<Region[]> {
  const mainland = (await loadRegions()).filter(({ value }) => value < '7')
  return [
    ...mainland.map(province),
    ...Object.entries(places).map(([label, cities]) =>
      region(
        label,
        cities.map((own) => city(own)),
      ),
    ),
  ]
}
