import { Reply } from '../topic'

/** What the page /demo is made of. All of it is HTML. */

/** Something that waits for the school's people, with their possible answers. */
export function deskEntry(action: string, about: Record<string, string | number>, words: string, name: string, buttons: Record<string, string>): string {
  const fields = Object.entries(about).map(([field, value]) => `<input type="hidden" name="${field}" value="${value}">`)
  const answers = Object.entries(buttons).map(([value, label]) => `<button name="${name}" value="${value}">${label}</button>`)
  return `<li><form method="post" action="${action}">${fields.join('')}
<p>${words}</p>${answers.join(' ')}</form></li>`
}

/** Where an answer leads back to. */
export const toDesk = (): Reply => new Reply(303, '', { location: '/demo' })

/** A line that unfolds; what stands there is counted if it says so. */
export const fold = (title: string, content: string, count?: number): string =>
  `<details class="card" id="${title}"><summary>${title}${count === undefined ? '' : ` <small>${count}</small>`}</summary>${content}</details>`

/** Lists by their titles. One line is enough for all that are empty. */
export function piles(lists: Record<string, string[]>): string {
  const titles = Object.keys(lists)
  const isEmpty = (title: string): boolean => !lists[title]!.length
  const empty = titles.filter(isEmpty)
  const full = titles.filter((title) => !isEmpty(title))
  return `${full.map((title) => fold(title, `<ul>${lists[title]!.join('')}</ul>`, lists[title]!.length)).join('')}
${empty.length ? `<p>没有${empty.join('、')}。</p>` : ''}`
}
