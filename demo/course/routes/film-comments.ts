import { commentColors, filmComments } from '../../data/film-comments'
import { lengthOf } from '../../data/films'
import { number, text } from '../../fields'
import { ok, Refusal, remember, type Call, type Routes } from '../../topic'
import { findVideo, viewerRefusal, type Lesson } from '../lessons'

interface FilmComment {
  id: string
  content: string
  fc: string
  pt: number
}

const LIMIT = 30
/** In seconds, from one of the first comments to the next. */
const APART = 3

/** What viewers have written since the school was started, by lesson. */
const written = remember('film comments', () => new Map<number, FilmComment[]>())

/** The same at each start, and other ones for each lesson. */
const firstComments = ({ film, chapterId }: Lesson): FilmComment[] =>
  Array.from({ length: Math.floor(lengthOf(film) / APART) }, (_, place) => ({
    id: `first-${place}`,
    content: filmComments[(chapterId + place * 7) % filmComments.length]!,
    fc: commentColors[(chapterId + place) % commentColors.length]!,
    pt: (place + 1) * APART * 1000 - ((place * 370) % 1000),
  }))

function needLesson({ params }: Call): Lesson {
  const lesson = findVideo(params.videoId)
  if (!lesson) throw new Refusal(404, '视频不存在', 404)
  return lesson
}

/** Comments on the films of the video cloud, which show over the picture. Who may watch one may write, also over a film that they keep. */
export const routes: Routes = {
  'GET /demo/video-cloud/:videoId/barrage': (call) => {
    const lesson = needLesson(call)
    return ok([...firstComments(lesson), ...(written(call).get(lesson.chapterId) ?? [])])
  },

  // One that is sent again, because no answer came, counts once.
  'POST /demo/video-cloud/:videoId/barrage': (call) => {
    const lesson = needLesson(call)
    const { chapterId } = lesson
    const refusal = viewerRefusal(call, lesson)
    if (refusal) throw new Refusal(403, refusal, 403)
    const [id, content, fc] = [call.data.id, call.data.content, call.data.fc].map(text)
    if (!id || !content!.trim() || content!.length > LIMIT) throw new Refusal(400, '弹幕内容有误', 400)
    const known = written(call).get(chapterId) ?? []
    if (!known.some((comment) => comment.id === id)) known.push({ id, content: content!, fc: fc!, pt: number(call.data.pt) })
    written(call).set(chapterId, known)
    return ok()
  },
}
