import { reactive, ref, shallowRef } from 'vue'
import type { Flags, Params } from '@/calls/request'
import { NO_ANSWER } from '@/calls/server'
import { uploadIcon } from '@/calls/upload-image'
import { useAction } from '@/page/action'
import { askPermission } from '@/page/permission'
import { choosePictures, schoolNow, toast } from '@/runtime'
import type { CourseInfo } from '@/services/course/course-info'
import { sendQuestion, writeNotes } from '@/services/course/course-study'
import { useSession } from '@/store/session'
import { formatDate } from '@/utils/format-date'
import { sameId, type Id } from '@/utils/ids'
import { pause } from '@/utils/time'
import { useCoursePlayModule } from './course-play-module'

export const MOST_PICTURES = 3

interface AttachedPicture {
  /** Undefined while it is on its way. */
  address?: string
  /** The same once it has arrived; undefined when it couldn't be stored. */
  stored: Promise<string | undefined>
}

/** Who writes says by itself what has become of it. */
const SILENT: Flags = { noLoading: true, noPanel: true, noToast: true }

/** In ms. Nobody waits longer to hear whether something has arrived. */
const PATIENCE = 8000

/** What a remark is about: the lesson that plays, and its second. */
function usePlace() {
  const store = useCoursePlayModule()
  return () => ({ moduleId: store.player.lesson?.videoParams.chapterId ?? '', second: store.player.place.playTime })
}

/**
 * Sends what has been written, into the list of that name, and calls `sent` once it has arrived. An answer can get lost:
 * then the list tells whether it has, and nothing is sent a second time before that is known.
 */
function useSending<List extends 'courseNotes' | 'courseQuestion'>(list: List, call: typeof writeNotes, sent: () => void) {
  type Remark = CourseInfo[List][number]
  const session = useSession()
  const store = useCoursePlayModule()
  /** No answer came to it. `known`: what was there before. */
  let unheard: { content: string; known: Id[] } | undefined

  const remarks = (): Remark[] => store.selected?.[list] ?? []

  /** Undefined while nobody can tell. */
  async function hasArrived({ content, known }: NonNullable<typeof unheard>): Promise<boolean | undefined> {
    const before = store.selected
    await Promise.race([store.refresh(), pause(PATIENCE)])
    if (store.selected === before) return undefined
    return remarks().some((remark) => remark.content === content && !known.some((id) => sameId(id, remark.id)))
  }

  /** Returns whether it is known now, and the text done with. */
  async function settle(content: string): Promise<boolean> {
    const arrived = await hasArrived(unheard!)
    if (arrived === undefined) throw NO_ANSWER
    const isSame = unheard!.content === content
    unheard = undefined
    return arrived && isSame
  }

  return async (about: Params & { content: string }, remark: Omit<Remark, 'id' | 'content' | 'createTime'>): Promise<void> => {
    const { content } = about
    if (unheard && (await settle(content))) return sent()
    const { uid: userId, userInfo } = session
    const known = remarks().map(({ id }) => id)
    const { code, msg } = await call({ userId, courseId: store.selected!.courseId, ...about }, SILENT)
    if (code === 'fail') {
      unheard = { content, known }
      if (!(await settle(content))) throw NO_ANSWER
    } else if (code !== 200) throw msg || '发表失败，请重试'
    else {
      const { nickname: name, avatar } = userInfo
      const written = { id: `new${Date.now()}`, name, avatar, createTime: formatDate(new Date(schoolNow())), content, ...remark }
      store.selected = { ...store.selected!, [list]: [written, ...remarks()] }
      void store.refresh()
    }
    sent()
  }
}

/** A question to the teacher, with pictures. */
export function useQuestion() {
  const session = useSession()
  const place = usePlace()
  const content = ref('')
  const pictures = shallowRef<AttachedPicture[]>([])
  const deliver = useSending('courseQuestion', sendQuestion, () => {
    content.value = ''
    pictures.value = []
  })

  function deleteImg(picture: AttachedPicture): void {
    pictures.value = pictures.value.filter((other) => other !== picture)
  }

  async function attach(file: File): Promise<void> {
    const coming: AttachedPicture = { stored: uploadIcon(file) }
    pictures.value = [...pictures.value, coming]
    const address = await coming.stored
    if (address) pictures.value = pictures.value.map((other) => (other === coming ? { ...coming, address } : other))
    else deleteImg(coming)
  }

  /** The next one can be chosen while it is on its way. */
  const chooseImg = useAction(async () => {
    if (!(await askPermission('上传图片时需要访问您的相机、访问媒体权限'))) return
    const [file] = await choosePictures()
    if (file) void attach(file)
  })

  const send = useAction(async () => {
    const { moduleId, second: questionTime } = place()
    const addresses = await Promise.all(pictures.value.map(({ stored }) => stored))
    // The learner has heard that one couldn't be stored, and may not want to do without it.
    if (addresses.includes(undefined)) return
    const question = { moduleId, questionTime, img: addresses.join() }
    await deliver({ ...question, type: 1, content: content.value.trim() }, { ...question, memberId: session.uid })
  })

  return reactive({ content, pictures, chooseImg, deleteImg, send })
}

/** What the learner writes down for themself. */
export function useNote() {
  const place = usePlace()
  const content = ref('')
  const isHard = ref(false)
  const deliver = useSending('courseNotes', writeNotes, () => void (content.value = ''))

  const send = useAction(async () => {
    const { moduleId, second: notesTime } = place()
    if (!moduleId) return void toast('请选择观看课程')
    const note = { moduleId, notesTime }
    const hard = Number(isHard.value)
    await deliver({ ...note, content: content.value.trim(), isHard: String(hard) }, { ...note, isHard: hard })
  })

  return reactive({ content, isHard, send })
}
