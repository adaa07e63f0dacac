/*
 * Turns the learner's chosen shortcuts and the first of the school's major categories into two
 * lists of the same shape. The two practice shortcuts take their targets from the last answers
 * held by the home module, so the lists follow both that module and the learner's store.
 */
import { computed, reactive } from 'vue'
import { chapterPractice, dailyPractice } from '@/services/question/practice'
import { ownShortcuts } from '@/services/school/own-shortcuts'
import { shortcuts } from '@/services/school/shortcuts'
import { useLearner } from '@/store/learner'
import type { Shortcut } from '../blocks/shortcuts'
import { useHomeModule } from '../home-module'

const INDUSTRIES = 10

/** One that the app doesn't know leads nowhere. */
const unknown = { picture: '', to: '/views/homes/home/home' } as const

/**
 * Keyed by the category's exact label; one that is missing here gets the picture 'zujuan'.
 */
const industryPictures: Partial<Record<string, string>> = {
  建筑工程: 'jianzhu',
  职业资格: 'zhiye',
  医药卫生: 'yiyao',
  学历提升: 'xueli',
  财会经济: 'zhiye',
  新职业: 'xinzhiye',
  '八大员&三类人员': 'badayuan',
  建筑与工程类: 'jianzhuyu',
  机电装备制造类: 'jidian',
  互联网与通信: 'huanlianwang',
}

/** The shortcuts that the learner has chosen, and the school's industries. */
export function useGrids(): { own: Shortcut[]; industries: Shortcut[] } {
  const home = useHomeModule()
  const learner = useLearner()

  const own = computed<Shortcut[]>(() => {
    const practice: Partial<Record<string, Partial<Shortcut>>> = {
      每日一练: dailyPractice(home.lastDaily.data),
      章节练习: chapterPractice(home.lastChapter.data),
    }
    // Later spreads win: a practice target replaces the fixed one, while the label and icon stay
    // the learner's. Other labels find nothing in `practice`, and spreading undefined adds
    // nothing.
    const chosen = ownShortcuts.value.map(({ label, icon }) => ({ ...(shortcuts[label] ?? unknown), ...practice[label], label, icon, allow: true }))
    return [...chosen, { label: '更多', picture: 'gengduo', to: '/packages/me/views/manage/manage', allow: true }]
  })

  const industries = computed<Shortcut[]>(() =>
    learner.majorDicts.slice(0, INDUSTRIES).map(({ label, value }) => ({
      label,
      picture: industryPictures[label] ?? 'zujuan',
      to: '/packages/home/pages/courses/newCourses',
      query: { industryId: value, industryName: label },
      allow: true,
    })),
  )
  // Unwraps both computed lists, so callers read plain arrays; taking them out by destructuring
  // would lose later changes.
  return reactive({ own, industries })
}
