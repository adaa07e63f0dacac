/*
 * Builds the tree of self-study specialties by crossing one shared catalogue of types and groups
 * with the provinces, leaving out what a province does not offer. Ids are computed from places in
 * the catalogue, so entries may be appended to it, but moving one gives other specialties its id.
 * Everything is worked out once, when the module loads, from the top down: the catalogue, the
 * offers and the exam day must stand before the tree, and the flat lists after it.
 */
import { nextYearly } from '../dates'
import { subjectsOf, type Major } from './majors'

/**
 * The self-study exam: province, type, group, specialty. Ids grow by digits from the province's: 43 is 湖南, 431 its
 * undergraduate type, 4312 a group of it, 431201 a specialty. In a school's major tree that one goes by 8431201.
 */

export interface Group {
  /**
   * Tells groups apart where the label cannot: 经济管理 occurs under both types of a province.
   */
  value: number
  label: string
  specialties: Major[]
}

export interface Province {
  value: number
  label: string
  children: { value: number; label: string; children: Group[] }[]
}

/**
 * The name comes first and the rest are its subjects, which the destructuring below relies on.
 */
type Specialty = [name: string, ...subjects: string[]]

/**
 * Shared by all provinces. A name here must match an entry of `without` exactly to be left out,
 * which is why 护理学 and 护理（专科） can be withheld separately.
 */
const types: { label: string; groups: { label: string; specialties: Specialty[] }[] }[] = [
  {
    label: '本科',
    groups: [
      {
        label: '文史法学',
        specialties: [
          ['汉语言文学', '古代汉语', '外国文学史', '中国古代文学史（一）', '中国古代文学史（二）', '语言学概论'],
          ['法学', '宪法学', '民法学', '刑法学', '行政法与行政诉讼法', '国际法'],
          ['学前教育', '学前比较教育', '幼儿园课程', '学前教育心理学', '学前教育研究方法'],
        ],
      },
      {
        label: '经济管理',
        specialties: [
          ['行政管理', '行政管理学', '公务员制度', '当代中国政治制度', '社会研究方法', '公共政策学'],
          ['工商管理', '管理学原理', '企业经营战略', '组织行为学', '质量管理'],
          ['会计学', '高级财务会计', '审计学', '会计制度设计', '财务报表分析'],
          ['人力资源管理', '绩效管理', '薪酬管理', '劳动关系学', '招聘与甄选'],
        ],
      },
      {
        label: '工学医学',
        specialties: [
          ['计算机科学与技术', '数据结构', '操作系统', '计算机网络原理', '数据库系统原理'],
          ['工程管理', '工程项目管理', '工程造价与管理', '建筑施工技术', '工程经济学'],
          ['护理学', '护理学导论', '内科护理学', '外科护理学', '社区护理学'],
        ],
      },
    ],
  },
  {
    label: '专科',
    groups: [
      {
        label: '经济管理',
        specialties: [
          ['行政管理（专科）', '政治学概论', '行政管理学基础', '公文写作与处理'],
          ['大数据与会计（专科）', '基础会计学', '中级财务会计', '成本会计', '税法'],
        ],
      },
      {
        label: '工学医学',
        specialties: [
          ['建筑工程技术（专科）', '工程力学', '建筑材料', '建筑施工'],
          ['护理（专科）', '生理学', '药理学', '护理学基础'],
        ],
      },
    ],
  },
]

/** Not every province offers every specialty. */
const offers: { value: number; label: string; without: string[] }[] = [
  { value: 43, label: '湖南', without: ['工程管理'] },
  { value: 42, label: '湖北', without: ['学前教育', '护理（专科）'] },
  { value: 44, label: '广东', without: [] },
  { value: 41, label: '河南', without: ['人力资源管理', '建筑工程技术（专科）'] },
  { value: 32, label: '江苏', without: ['行政管理（专科）'] },
  { value: 51, label: '四川', without: ['工商管理', '护理学'] },
]

/** Two exams a year, in April and in October. */
const examDay = nextYearly('04-12') < nextYearly('10-25') ? '04-12' : '10-25'

/**
 * Stands between 0 and the province in each specialty's `ancestors`: 431201 has 0,1,43,431,4312.
 */
export const TREE_ROOT = 1

export const provinces: Province[] = offers.map(({ value: province, label, without }) => ({
  value: province,
  label,
  children: types.map(({ label, groups }, typeIndex) => {
    // One digit for the type, so a province can have nine at most: an eleventh of 43 would get
    // 441, the first type of 44.
    const type = province * 10 + typeIndex + 1
    return {
      value: type,
      label,
      children: groups.map(({ label, specialties }, groupIndex) => {
        // One digit again for the group, then two for the specialty. The index below counts the
        // catalogue, not what is offered, so a withheld specialty leaves a gap instead of shifting
        // the rest: without 工程管理, group 4313 holds 431301 and 431303.
        const group = type * 10 + groupIndex + 1
        const offered = specialties.flatMap(([majorName, ...subjects], index): Major[] => {
          if (without.includes(majorName)) return []
          const majorId = group * 100 + index + 1
          return [{
            majorId, majorName, examDay,
            kind: 'self-study',
            cover: 'self-study',
            price: 1980,
            subjects: subjectsOf(majorId, subjects),
            specialtyId: 8_000_000 + majorId,
            ancestors: [0, TREE_ROOT, province, type, group].join(','),
          }]
        })
        return { value: group, label, specialties: offered }
      }),
    }
  }),
}))

export const groups: Group[] = provinces.flatMap((province) => province.children.flatMap((type) => type.children))
/**
 * A name comes back once for each province that offers it, as 汉语言文学 does with 431101 and 421101,
 * so look a specialty up by its id.
 */
export const specialties: Major[] = groups.flatMap((group) => group.specialties)
