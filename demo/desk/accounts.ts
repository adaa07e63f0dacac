import { members } from '../account/members'
import { people, type Who } from '../data/members'
import type { Call } from '../topic'
import { piles } from './parts'

/** What is tried with whom. All others stand above, for everybody to see. */
const topics: Record<string, Who[]> = {
  课程与学时: ['selfStudy', 'trainee', 'proven', 'attendee'],
  题库与比赛: ['subjectMember', 'bookkeeper', 'reviewer', 'punctual', 'challenger', 'teammate', 'surveyed'],
  商城与活动: ['shopper', 'promoter', 'bargainer', 'collector'],
  合同与表单: ['unsigned', 'signer', 'applicant'],
  登录与其他学校: ['phoneless', 'phonesUsedUp', 'branches', 'otherSchool', 'allRound', 'withoutWechat'],
}

/** Who can sign in from the start, each with a link that opens the app as them. */
export function accounts(call: Call): string {
  const all = [...members(call).values()]
  const rows = (some: Who[]): string[] =>
    some.flatMap((who) => {
      const { account, nickname, about } = people[who]
      // Nobody signs in with an account that was deleted.
      const member = all.find((one) => one.account === account)
      return member
        ? `<li class="person"><a href="/demo/people/${account}"><img src="${member.avatar}" alt=""><b>${nickname}</b> <small>${account}</small><br>${about}</a></li>`
        : []
    })
  const sorted = Object.values(topics).flat()
  const first = (Object.keys(people) as Who[]).filter((who) => !sorted.includes(who))
  return `<ul class="card">${rows(first).join('')}</ul>${piles(Object.fromEntries(Object.entries(topics).map(([topic, some]) => [topic, rows(some)])))}`
}
