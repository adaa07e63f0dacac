import { shallowReactive } from 'vue'
import { endpoint, orNothing } from '@/calls'
import { toast, usePage } from '@/runtime'
import type { PlayUrl } from '@/services/course/course-info'
import { rowsIn } from '@/utils/records'
import type { Membership } from './membership'
import type { QuestionInfo } from './questions'

const getPlayUrls = endpoint<PlayUrl[] | null>('GET', '/api-pro/school/course/video/playUrls/:materialId')

type Explained = Pick<QuestionInfo, 'materialId' | 'subjectId' | 'titleContent'>

/** The video that explains a question, for members whose membership opens it in that question's subject. A bought package does, too. */
export function useVideoAnalysis(membership: Membership, { isFromPackage = false } = {}) {
  const page = usePage()
  const state = shallowReactive({ isOpen: false, videoUrl: '', videoTitle: '' })

  async function play({ materialId = '', subjectId, titleContent }: Explained): Promise<void> {
    if (!isFromPackage && !(await membership.allowsNow('A101', subjectId))) return
    const videoUrl = rowsIn(await getPlayUrls({ materialId }, { noLoading: true }).catch(orNothing))?.[0]?.playURL
    // Who has gone on meanwhile doesn't find it lying there at their return.
    if (!page.isFront()) return
    if (videoUrl) Object.assign(state, { isOpen: true, videoUrl, videoTitle: titleContent })
    else void toast('视频暂时无法播放')
  }

  return Object.assign(state, { play })
}

export type VideoAnalysis = ReturnType<typeof useVideoAnalysis>
