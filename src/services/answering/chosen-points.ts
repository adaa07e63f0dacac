import { reactive, shallowRef, watch } from 'vue'
import { storage, tabStorage, usePage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import type { PracticeSubject } from '../subjects'
import type { KnowledgeNode } from './knowledge'

/** Something to be asked about in an assembled paper. */
export interface ChosenKnowledgePoint {
  id: Id
  name: string
  level: number
}

const KEY = 'knowledgePointsData'

/** What this tab has chosen, and in which subject. */
interface Choice {
  subjectId: Id | null
  list: ChosenKnowledgePoint[]
}

/**
 * What an assembled paper is to ask about, in the order of choosing: one page lets it be chosen, another one uses it. It
 * belongs to one subject, and goes when another one shows. `anew`: nothing is chosen to begin with.
 */
export function useChosenPoints(subject: PracticeSubject, { anew }: { anew: boolean }) {
  const page = usePage()
  const list = shallowRef<ChosenKnowledgePoint[]>([])

  function keep(next: ChosenKnowledgePoint[]): void {
    list.value = next
    // The phone has the newest of all tabs, which may be about another subject.
    storage.set(KEY, next)
    tabStorage.set(KEY, JSON.stringify({ subjectId: subject.value, list: next } satisfies Choice))
  }

  function show(): void {
    // While another exam is being chosen there is none.
    if (!subject.value) return
    const kept = JSON.parse(tabStorage.get(KEY) || 'null') as Choice | null
    if (kept && sameId(kept.subjectId, subject.value)) list.value = kept.list
    else keep([])
  }

  if (anew) keep([])
  watch(() => subject.value, show, { immediate: true })
  page.onShow(show)

  const has = ({ id }: KnowledgeNode): boolean => list.value.some((point) => sameId(point.id, id))

  return reactive({
    list,
    has,
    toggle(node: KnowledgeNode): void {
      const { id, knowledgeName: name, knowLevel: level } = node
      keep(has(node) ? list.value.filter((point) => !sameId(point.id, id)) : [...list.value, { id, name, level }])
    },
  })
}

export type ChosenPoints = ReturnType<typeof useChosenPoints>
