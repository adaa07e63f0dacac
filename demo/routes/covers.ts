import { findCourse } from '../courses'
import { escapeHtml, number } from '../fields'
import { Refusal, Reply, type Routes } from '../topic'
import type { Course } from '../data/courses'

const pictures = import.meta.glob<string>('../data/covers/*.svg', { eager: true, query: '?raw', import: 'default' })

const colours = [
  ['#5b7fd6', '#2f4f9f'], ['#52c98a', '#1f9d62'], ['#ff8a92', '#e5505f'], ['#2ec4b0', '#0f9488'],
  ['#9a86ff', '#6a4fe8'], ['#3ea6ff', '#1873e8'], ['#ff9d57', '#ec6a2c'],
] as const

const WIDEST = 5
const words = new Intl.Segmenter('zh', { granularity: 'word' })

/** Lines of a few characters, without tearing a word apart. */
function wrap(text: string): string[] {
  const lines = ['']
  for (const { segment } of words.segment(text)) {
    if (segment === '（' || (lines.at(-1) + segment).length > WIDEST) lines.push('')
    lines[lines.length - 1] += segment
  }
  return lines.filter(Boolean)
}

/** Neighbours in a list differ in colour, in what is written, and mostly in the picture. */
function draw({ courseId, className, major, subject, picture }: Course): string {
  const [light, dark] = colours[courseId % colours.length]!
  const lines = wrap(subject ? subject.abbrName || subject.subjectName : major.majorName)
  // Badges of the lists cover the upper left corner.
  const top = 206 - lines.length * 33
  const title = lines.map((line, index) => `<text x="64" y="${top + index * 66}">${escapeHtml(line)}</text>`).join('')
  return `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="360" viewBox="0 0 640 360">
<linearGradient id="a" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
<path fill="url(#a)" d="M0 0h640v360H0z"/><g fill="#fff" opacity=".1"><circle cx="464" cy="180" r="164"/><circle cx="40" cy="350" r="90"/></g>
<g font-family="sans-serif" font-weight="700" fill="#fff" font-size="54">${title}
<text x="64" y="${top + lines.length * 66 - 4}" fill="#ffe08a" font-size="38">${className}</text></g>
${pictures[`../data/covers/${picture}.svg`]!.replace('<svg', '<svg x="344" y="60" width="240" height="240"')}</svg>`
}

/** Covers of the courses, each drawn from its picture and its own words. */
export const routes: Routes = {
  'GET /static/covers/:name': ({ params }) => {
    const course = findCourse(number(params.name!.replace('.svg', '')))
    if (!course) throw new Refusal(404, '没有找到相关数据', 404)
    return new Reply(200, draw(course), { 'content-type': 'image/svg+xml;charset=UTF-8', 'cache-control': 'public,max-age=86400' })
  },
}
