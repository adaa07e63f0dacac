import { reactive, ref, shallowReactive, shallowRef, watch } from 'vue'
import { outcomeOf, type Params } from '@/calls'
import { keptChoice, reasonOf } from '@/page'
import type { Id } from '@/utils/ids'
import { rowsIn } from '@/utils/records'
import { pause } from '@/utils/time'
import { getKnowledge, type KnowledgeNode } from './knowledge'

/** In ms: so long the tree waits for the way to the point practised last. */
const PATIENCE = 1000

type Asked = Params & { subjectId: Id }

/** The chapters, or what lies below a node. Rows that are still the same stay the same objects. */
export interface Level {
  rows: KnowledgeNode[]
  state: 'loading' | 'failed' | 'done'
  /** Why it has failed, in the service's words. */
  reason: string
  /** The newest call has been answered: they are as the service knows them. */
  isFresh: boolean
  /** Asks for it, also again: what is there stays until the newer answer has come. */
  load(): Promise<void>
  /** Until the newest answer that it was asked for has come. */
  settled(): Promise<void> | undefined
}

function createLevel(asked: Asked): Level {
  let latest: Promise<void> | undefined

  const level: Level = shallowReactive({
    rows: [] as KnowledgeNode[],
    state: 'loading',
    reason: '',
    isFresh: false,
    load() {
      // Whoever needs the first answer waits for the same one.
      if (latest && level.state === 'loading') return latest
      const isShown = level.state === 'done'
      if (!isShown) level.state = 'loading'
      const own = outcomeOf(getKnowledge(asked, isShown ? { quiet: true } : { noLoading: true })).then(({ data, refusal }) => {
        if (own !== latest) return
        const rows = refusal ? undefined : rowsIn(data)
        level.reason = reasonOf(refusal)
        level.isFresh = rows !== undefined
        if (!rows) return void (isShown || (level.state = 'failed'))
        const known = new Map(level.rows.map((row) => [JSON.stringify(row), row]))
        Object.assign(level, { rows: rows.map((row) => known.get(JSON.stringify(row)) ?? row), state: 'done' })
      })
      return (latest = own)
    },
    settled: () => latest,
  })
  return level
}

/**
 * What has to be known of a subject, a level at a time. Which nodes are open is told by their ids, so whatever the service
 * answers later, the learner finds the tree as they have left it. `toLast`: it begins with the way to the point practised last.
 */
export function useKnowledgeTree(asking: () => Asked, { toLast = true } = {}) {
  const kept = keptChoice<string[] | undefined>('openNodes', undefined)
  const open = reactive(new Set(kept.value))
  const levels = shallowReactive(new Map<string, Level>())
  const chapters = shallowRef<Level>(createLevel(asking()))

  /**
   * Asks again for what may have changed: the chapters, the way to the point that the learner was at, and where the mark of
   * the last one stands. Other levels follow when the node above them has changed: a large tree may be all open.
   */
  function load(way: KnowledgeNode[] = []): void {
    const asked = new Set<Level>()
    async function ask(level?: Level): Promise<void> {
      if (!level || asked.has(level)) return
      asked.add(level)
      const before = new Set(level.rows)
      await level.load()
      for (const row of level.rows) if (!before.has(row)) void ask(levels.get(String(row.id)))
    }
    void ask(chapters.value)
    for (const { id } of way) void ask(levels.get(String(id)))
    for (const level of levels.values()) if (level.rows.some(({ isLastAnswer }) => isLastAnswer)) void ask(level)
  }

  /** Loads what lies below a node, unless it is there. */
  async function fill(id: Id): Promise<void> {
    const level = levels.get(String(id)) ?? createLevel({ ...asking(), knowledgeId: id })
    levels.set(String(id), level)
    if (level.state !== 'done') await level.load()
  }

  /** Where the learner has stopped, once the way there stands open. */
  const lastId = ref<Id>()
  /** It can be drawn: nothing unfolds by itself any more, under a finger on its way. */
  const isSettled = ref(true)

  /** The nodes on the way to the point practised last, that one included. */
  async function findLast(): Promise<Id[]> {
    const way: Id[] = []
    for (let level: Level | undefined = chapters.value; level; level = levels.get(String(way.at(-1)))) {
      await level.settled()
      const marked: KnowledgeNode | undefined = level.rows.find(({ isLastAnswer }) => isLastAnswer)
      if (!marked) break
      way.push(marked.id)
      if (marked.child !== 1) break
      await fill(marked.id)
    }
    return way
  }

  /** Begins with the way to the point practised last, if that is known soon enough. */
  async function openLast(): Promise<void> {
    const top = chapters.value
    isSettled.value = false
    await top.settled()
    const way = (await Promise.race([findLast(), pause(PATIENCE)])) ?? []
    if (top !== chapters.value) return
    for (const id of way.slice(0, -1)) open.add(String(id))
    lastId.value = way.at(-1)
    isSettled.value = true
  }

  for (const id of open) void fill(id)
  load()
  if (toLast && !kept.value) void openLast()
  watch(
    () => JSON.stringify(asking()),
    () => {
      // While another exam is being chosen there is none.
      if (!asking().subjectId) return
      open.clear()
      levels.clear()
      chapters.value = createLevel(asking())
      lastId.value = undefined
      load()
      if (toLast) void openLast()
    },
  )
  watch(open, () => (kept.value = Array.from(open)))

  /** Missing until the node is first opened; without a node the chapters. */
  const levelBelow = (id?: Id): Level | undefined => (id === undefined ? chapters.value : levels.get(String(id)))

  return {
    load,
    levelBelow,
    get lastId() {
      return lastId.value
    },
    get isSettled() {
      return isSettled.value
    },
    isOpen: ({ id }: KnowledgeNode): boolean => open.has(String(id)),
    /** Opens or closes a node that has others below it, and answers these. */
    async toggle({ id, child }: KnowledgeNode): Promise<KnowledgeNode[]> {
      if (child !== 1) return []
      if (!open.delete(String(id))) open.add(String(id))
      await fill(id)
      return levelBelow(id)?.rows ?? []
    },
  }
}

export type KnowledgeTree = ReturnType<typeof useKnowledgeTree>
