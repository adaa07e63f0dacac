import type { Course } from '../../data/courses'
import { colours, drawn, figure, wrap } from '../../drawing'
import { escapeHtml, number } from '../../fields'
import { Refusal, type Routes } from '../../topic'
import { findCourse } from '../courses'

/** Neighbours in a list differ in colour, in what is written, and mostly in the picture. */
function draw({ courseId, className, major, subject, picture }: Course): string {
  const [light, dark] = colours[courseId % colours.length]!
  const lines = wrap(subject ? subject.abbrName || subject.subjectName : major.majorName, 5)
  // Badges of the lists cover the upper left corner.
  const top = Math.max(150, 206 - lines.length * 33)
  const title = lines.map((line, index) => `<text x="64" y="${top + index * 66}">${escapeHtml(line)}</text>`).join('')
  return `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="360" viewBox="0 0 640 360">
<linearGradient id="a" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
<path fill="url(#a)" d="M0 0h640v360H0z"/><g fill="#fff" opacity=".1"><circle cx="464" cy="180" r="164"/><circle cx="40" cy="350" r="90"/></g>
<g font-family="sans-serif" font-weight="700" fill="#fff" font-size="54">${title}
<text x="64" y="${top + lines.length * 66 - 4}" fill="#ffe08a" font-size="38">${className}</text></g>
${figure(picture, 344, 60, 240)}</svg>`
}

/** Covers of the courses, each drawn from its picture and its own words. */
export const routes: Routes = {
  'GET /static/covers/:name': ({ params }) => {
    const course = findCourse(number(params.name!.replace('.svg', '')))
    if (!course) throw new Refusal(404, '没有找到相关数据', 404)
    return drawn(draw(course))
  },
}
