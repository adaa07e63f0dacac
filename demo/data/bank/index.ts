/*
 * Finds the question material for a subject of a major. On loading, `exams` and `drills` are
 * joined into one table by subject id; `bankFor` sets the public course aside, looks in that table
 * and falls back on the self-study trees, which go by name. Trees are shared, not copied:
 * `projectManagement`, for one, is the same array in two exams, so changing it in place would
 * change both.
 */
import { subjectIdAt, type Major } from '../majors'
import { accountingDrills } from './accounting-drills'
import { accountingPractice } from './accounting-practice'
import { bookkeeping, bookkeepersLaw } from './bookkeeping'
import { buildingPractice } from './building-practice'
import { constructionDrills } from './construction-drills'
import { constructionEconomics } from './construction-economics'
import { constructionLaw } from './construction-law'
import { costCases, costManagement, costPricing, costTechnology } from './cost'
import { economicLaw } from './economic-law'
import { businessPractice, economicsBasics } from './economics'
import { accountingStandards, financialManagement } from './finance'
import { careSkills, careTheory, healthSkills, healthTheory } from './health'
import { businessLaw, legalCases, privateLaw, publicLaw } from './law'
import { basicMedicine, clinicalMedicine, clinicalSkills, nursingBasics, nursingPractice } from './medicine'
import { peopleSkills, peopleTheory, relationsSkills, relationsTheory } from './people'
import { clinicalPharmacology, pharmaceutics, pharmacyLaw, pharmacyPractice } from './pharmacy'
import { projectManagement } from './project-management'
import { publicCourse } from './public-course'
import { publishingBasics, publishingPractice } from './publishing'
import { constructionSafety, safetyLaw, safetyManagement, safetyTechnology } from './safety'
import { foremanSkills, recordKeeping, safetyOfficersKnowledge, safetyOfficersSkills, siteBasics } from './site-staff'
import { selfStudy } from './self-study'
import { socialPolicy, socialWorkBasics, socialWorkPractice } from './social-work'
import { contractManagement, supervisionCases, supervisionTheory, targetControl } from './supervision'
import { directTaxes, financeAndAccounting, taxRelatedLaw, taxServices, turnoverTaxes } from './tax'
import { subjectTeaching, teachersKnowledge, teachersQuality } from './teaching'
import type { Drill, PointPlan } from './write'

export interface Bank {
  /**
   * Empty for a subject that nothing is known of, rather than missing.
   */
  tree: PointPlan[]
  /**
   * Missing where there are only the fixed questions of the tree: the public course and subjects
   * found by name come without it, even if they share a tree with a subject that has drills.
   */
  drills?: Drill[]
}

/** Of each exam its subjects, in their order. */
const exams: Record<number, PointPlan[][]> = {
  2: [bookkeeping, bookkeepersLaw],
  1101: [constructionEconomics, projectManagement, constructionLaw, buildingPractice],
  1102: [projectManagement, constructionLaw, buildingPractice],
  1103: [safetyLaw, safetyManagement, safetyTechnology, constructionSafety],
  1104: [costManagement, costPricing, costTechnology, costCases],
  1105: [supervisionTheory, contractManagement, targetControl, supervisionCases],
  1201: [teachersQuality, teachersKnowledge, subjectTeaching],
  1202: [peopleTheory, peopleSkills],
  1203: [socialWorkBasics, socialWorkPractice, socialPolicy],
  1204: [publicLaw, privateLaw, legalCases],
  1205: [publishingBasics, publishingPractice],
  1301: [pharmaceutics, clinicalPharmacology, pharmacyLaw, pharmacyPractice],
  1302: [nursingBasics, nursingPractice],
  1303: [basicMedicine, clinicalMedicine, clinicalSkills],
  1401: [accountingPractice, economicLaw],
  1402: [accountingStandards, financialManagement, businessLaw],
  1403: [turnoverTaxes, directTaxes, taxServices, taxRelatedLaw, financeAndAccounting],
  1404: [economicsBasics, businessPractice],
  1501: [siteBasics, foremanSkills],
  1502: [safetyOfficersKnowledge, safetyOfficersSkills],
  1503: [siteBasics, recordKeeping],
  1601: [healthTheory, healthSkills],
  1602: [careTheory, careSkills],
  1603: [relationsTheory, relationsSkills],
}

/** Calculations without end. */
const drills: Record<number, Drill[]> = { 21: accountingDrills, 11011: constructionDrills, 14011: accountingDrills }

/** By subject. */
const professional: Record<number, Bank> = Object.fromEntries(
  Object.entries(exams).flatMap(([majorId, subjects]) =>
    subjects.map((tree, place) => {
      // The id comes from the place in the list, so the order in `exams` has to match that of the
      // major's subjects: a tree put in between would move those behind it to other places.
      // `Object.entries` gives the major's id as text, hence `Number`.
      const subjectId = subjectIdAt(Number(majorId), place)
      return [subjectId, { tree, drills: drills[subjectId] }]
    }),
  ),
)

/** What is known of a subject; each year of the public course, which has none, has the same questions. */
export function bankFor({ kind, subjects }: Major, subjectId: number): Bank {
  // Decided before any lookup, so the subject's id plays no part here.
  if (kind === 'public') return { tree: publicCourse }
  // An id that the major doesn't list gives `{}` here, so taking the name out of it doesn't throw.
  const { subjectName = '' } = subjects.find((subject) => subject.subjectId === subjectId) ?? {}
  // The id goes first, and the name is only tried for subjects outside `exams`: 工程力学 gets
  // `mechanics` that way, while a name that `selfStudy` lacks gets an empty tree.
  return professional[subjectId] ?? { tree: selfStudy[subjectName] ?? [] }
}
