import { categories, majorIdOf, type Category, type Major } from '../data/majors'
import { publicYears } from '../data/public-courses'
import { PLATFORM, PUBLIC_COURSE, SELF_STUDY, schools, type School } from '../data/schools'
import { specialties } from '../data/self-study'
import { same, text } from '../fields'
import { Refusal, type Call } from '../topic'

/** Lookups that every area needs: schools, and the majors that they offer. */

export const findSchool = (id: unknown): School | undefined => schools.find((school) => same(school.id, id))

/** The school that a call is about; before one is chosen that is the platform's own. */
export function schoolOf(call: Call): School {
  const id = text(call.data.orgDeptId) || text(call.headers.orgid) || PLATFORM
  const school = findSchool(id)
  if (!school) throw new Refusal(500, '机构不存在')
  return school
}

/** The school with its head and branches; the platform's own school knows all. */
export function relatedSchools(school: School): School[] {
  if (school.id === PLATFORM) return schools
  const head = school.headId ?? school.id
  return schools.filter((other) => (other.headId ?? other.id) === head)
}

const allMajors = [...categories.flatMap((category) => category.majors), ...specialties, ...publicYears]
const majorsById = new Map(
  allMajors.flatMap((major) => [
    [major.majorId, major],
    [major.specialtyId ?? major.majorId, major],
  ]),
)

/** A major by its id, a self-study specialty by either of its two ids, or a year of the public course. */
export const findMajor = (id: unknown): Major | undefined => majorsById.get(Number(text(id)))

export const majorOfSubject = (subjectId: number): Major | undefined => findMajor(majorIdOf(subjectId))

/** A major as its lists answer it; only a specialty has the last two. */
export const majorRecord = ({ majorId, majorName, specialtyId, ancestors }: Major) => ({ majorId, majorName, specialtyId, ancestors })

const allCategories: Category[] = [
  ...categories,
  { value: SELF_STUDY, code: 'zk', label: '学历提升', majors: specialties },
  { value: PUBLIC_COURSE, code: 'gx', label: '公需课', majors: publicYears },
]

export const categoriesOf = (school: School): Category[] => school.categories.map((value) => allCategories.find((category) => category.value === value)!)

export const categoryOf = (major: Major): Category => allCategories.find(({ majors }) => majors.includes(major))!

/** Whatever the school has courses for. */
export const taughtAt = (school: School): Major[] => categoriesOf(school).flatMap((category) => category.majors)

/** What can be prepared for at the school. A year of the public course is no exam. */
export const majorsOf = (school: School): Major[] => taughtAt(school).filter((major) => !publicYears.includes(major))
