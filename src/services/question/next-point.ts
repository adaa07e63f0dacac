import { toast } from '@/runtime'
import { sameId } from '@/utils/ids'
import type { KnowledgeNode } from './knowledge'
import type { KnowledgeTree } from './knowledge-tree'

/** What comes after a point; nothing when there is no more to practise. Both are told by the way there, from the chapter on. */
export async function nextPoint(tree: Pick<KnowledgeTree, 'levelBelow' | 'toggle'>, path: KnowledgeNode[]): Promise<KnowledgeNode[] | undefined> {
  /** The one beside the chapter, the section or the point that the path leads through. */
  async function after(depth: number): Promise<KnowledgeNode | undefined> {
    const level = tree.levelBelow(path[depth - 1]?.id)
    await level?.settled()
    const rows = level?.rows ?? []
    const index = rows.findIndex(({ id }) => sameId(id, path[depth]?.id))
    return index < 0 ? undefined : rows[index + 1]
  }

  /** Down to a section's first point, if it has any. */
  async function enter(way: KnowledgeNode[]): Promise<KnowledgeNode[]> {
    const [first] = await tree.toggle(way.at(-1)!)
    return first ? [...way, first] : way
  }

  const [chapter, section] = path
  const point = section && (await after(2))
  if (point) return [chapter!, section, point]
  const nextSection = await after(1)
  // Who practises whole sections goes on with those.
  if (nextSection) return path.length > 2 ? enter([chapter!, nextSection]) : [chapter!, nextSection]
  const nextChapter = await after(0)
  if (!nextChapter) return void toast('已经是最后章节')
  const [first] = await tree.toggle(nextChapter)
  return first && enter([nextChapter, first])
}
