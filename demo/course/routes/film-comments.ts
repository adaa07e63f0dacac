import { commentColors, filmComments } from '../../data/film-comments'
import { lengthOf } from '../../data/films'
import { number, text } from '../../fields'
import { ok, Refusal, remember, type Routes } from '../../topic'
import type { Lesson } from '../lessons'
import { openedLesson } from './video-cloud'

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

/** Comments on the films of the video cloud, which show over the picture: of and for those who may watch. */
export const routes: Routes = {
  'GET /demo/video-cloud/:videoId/barrage': (call) => {
    const lesson = openedLesson(call, true)
    return ok([...firstComments(lesson), ...(written(call).get(lesson.chapterId) ?? [])])
  },

  // One that is sent again, because no answer came, counts once.
  'POST /demo/video-cloud/:videoId/barrage': (call) => {
    const { chapterId } = openedLesson(call, true)
    const [id, content, fc] = [call.data.id, call.data.content, call.data.fc].map(text)
    if (!id || !content!.trim() || content!.length > LIMIT) throw new Refusal(400, '弹幕内容有误', 400)
    const known = written(call).get(chapterId) ?? []
    if (!known.some((comment) => comment.id === id)) known.push({ id, content: content!, fc: fc!, pt: number(call.data.pt) })
    written(call).set(chapterId, known)
    return ok()
  },
}
