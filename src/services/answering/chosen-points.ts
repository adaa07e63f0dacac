import { reactive, shallowRef, watch } from 'vue'
import { storage, usePage } from '@/runtime'
import { sameId, type Id } from '@/utils/ids'
import { keptChoice } from '../kept-choice'
import type { PracticeSubject } from '../subjects'
import type { KnowledgeNode } from './knowledge'

/** Something to be asked about in an assembled paper. */
export interface ChosenKnowledgePoint {
  id: Id
  name: string
  level: number
}

const KEY = 'knowledgePointsData'

const stored = (): ChosenKnowledgePoint[] => storage.get<ChosenKnowledgePoint[]>(KEY) || []

/**
 * What an assembled paper is to ask about, in the order of choosing: one page lets it be chosen, another one uses it. It
 * belongs to one subject, and goes when another one shows. `anew`: nothing is chosen to begin with.
 */
export function useChosenPoints(subject: PracticeSubject, { anew }: { anew: boolean }) {
  const page = usePage()
  const list = shallowRef(stored())

  function keep(next: ChosenKnowledgePoint[]): void {
    list.value = next
    storage.set(KEY, next)
  }
  if (anew) keep([])
  page.onShow(() => void (list.value = stored()))

  const chosenIn = keptChoice('pointsOf', subject.value)
  watch(
    () => subject.value,
    (id) => {
      // While another exam is being chosen there is none.
      if (!id || sameId(id, chosenIn.value)) return
      if (chosenIn.value) keep([])
      chosenIn.value = id
    },
    { immediate: true },
  )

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
