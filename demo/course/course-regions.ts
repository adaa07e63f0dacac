import type { Course } from '../data/courses'
import { provinces } from '../data/self-study'
import { same } from '../fields'

/** What a course costs more in its own province and in two others. */
const extras = [0, -40, 60]

/** Where a course is sold that doesn't cost the same everywhere. */
export function regionsOf({ regional, major, salePrice }: Course) {
  if (!regional) return []
  const own = provinces.findIndex(({ value }) => String(major.majorId).startsWith(String(value)))
  return extras.map((extra, next) => {
    const { value, label } = provinces[(own + next) % provinces.length]!
    return { id: value, name: label, price: salePrice + extra }
  })
}

/** Who names none of them gets the course as its own province does. */
export const regionOf = (course: Course, id: unknown) => regionsOf(course).find((region) => same(region.id, id))
