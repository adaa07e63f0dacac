import { computed, reactive, shallowRef, watch } from 'vue'
import { storage, tabStorage, usePage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import type { KnowledgeNode } from './knowledge'
import type { PracticeSubject } from './subjects'

/** Something to be asked about in an assembled paper. */
export interface ChosenKnowledgePoint {
  id: Id
  name: string
  level: number
}

const KEY = 'knowledgePointsData'

interface PlacedPoint extends ChosenKnowledgePoint {
  /** The nodes that it lies below, from its chapter on. */
  above: Id[]
}

/** What this tab has chosen, and in which subject. */
interface Choice {
  subjectId: Id | null
  list: PlacedPoint[]
}

/**
 * What an assembled paper is to ask about, in the order of choosing: one page lets it be chosen, another one uses it. It
 * belongs to one subject, and goes when another one shows. `anew`: nothing is chosen to begin with.
 */
export function useChosenPoints(subject: PracticeSubject, { anew }: { anew: boolean }) {
  const page = usePage()
  const placed = shallowRef<PlacedPoint[]>([])
  const list = computed(() => placed.value.map(({ id, name, level }): ChosenKnowledgePoint => ({ id, name, level })))

  function keep(next: PlacedPoint[]): void {
    placed.value = next
    // The phone has the newest of all tabs, which may be about another subject.
    storage.set(KEY, list.value)
    tabStorage.set(KEY, JSON.stringify({ subjectId: subject.value, list: next } satisfies Choice))
  }

  function show(): void {
    // While another exam is being chosen there is none.
    if (!subject.value) return
    const kept = JSON.parse(tabStorage.get(KEY) || 'null') as Choice | null
    if (kept && sameId(kept.subjectId, subject.value)) placed.value = kept.list
    else keep([])
  }

  if (anew) keep([])
  watch(() => subject.value, show, { immediate: true })
  page.onShow(show)

  const has = ({ id }: KnowledgeNode): boolean => placed.value.some((point) => sameId(point.id, id))

  return reactive({
    list,
    has,
    /** How many are chosen somewhere below a node. */
    countBelow: ({ id }: KnowledgeNode): number => placed.value.filter(({ above }) => above.some((way) => sameId(way, id))).length,
    /** `path`: the way to the node, from its chapter on. */
    toggle(node: KnowledgeNode, path: KnowledgeNode[]): void {
      const { id, knowledgeName: name, knowLevel: level } = node
      const above = path.filter((way) => way !== node).map((way) => way.id)
      keep(has(node) ? placed.value.filter((point) => !sameId(point.id, id)) : [...placed.value, { id, name, level, above }])
    },
  })
}

export type ChosenPoints = ReturnType<typeof useChosenPoints>
