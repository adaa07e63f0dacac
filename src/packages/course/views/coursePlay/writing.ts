import { reactive, shallowRef, toRefs, watch } from 'vue'
import { uploadIcon, type Params } from '@/calls'
import { askPermission, keptChoice, keptDraft, keptForm, useAction } from '@/page'
import { choosePictures, schoolNow, usePage } from '@/runtime'
import type { CourseInfo } from '@/services/course/course-info'
import { WRITINGS_SENT } from '@/services/course/course-study'
import { useSending } from '@/services/course/sending'
import { haveSentSince } from '@/services/course/writings'
import { useSession } from '@/store/session'
import { formatDate } from '@/utils/format-date'
import { useCoursePlayModule } from './course-play-module'

export const MOST_PICTURES = 3

interface AttachedPicture {
  /** Undefined while it is on its way. */
  address?: string
  /** The same once it has arrived; undefined when it couldn't be stored. */
  stored: Promise<string | undefined>
}

/** What a remark is about: the lesson that plays, or is about to, and its second. */
function usePlace() {
  const { player } = useCoursePlayModule()
  const isComing = (): boolean => !player.lesson && (player.isResuming || Boolean(player.startingId))
  return async () => {
    if (isComing()) await new Promise((settled) => watch(isComing, settled, { once: true }))
    return { moduleId: player.lesson?.videoParams.chapterId ?? '', second: player.place.playTime }
  }
}

/** Sends what has been written, into the list of that name, and calls `sent` once it has arrived. */
function useDelivery<List extends 'courseNotes' | 'courseQuestion'>(kind: 'question' | 'note', list: List, sent: () => void) {
  type Remark = CourseInfo[List][number]
  const session = useSession()
  const store = useCoursePlayModule()

  const remarks = (): Remark[] => store.selected?.[list] ?? []

  const send = useSending(kind, remarks)
  const page = usePage()
  page.on(WRITINGS_SENT, () => void store.refresh())
  if (haveSentSince(page.openedAt)) void store.refresh()

  return async (about: Params & { content: string }, remark: Omit<Remark, 'id' | 'content' | 'createTime'>): Promise<void> => {
    const { nickname: name, avatar } = session.userInfo
    const outcome = await send({ courseId: store.selected!.courseId, ...about })
    const { content } = about
    const written = { id: `new${Date.now()}`, name, avatar, createTime: formatDate(new Date(schoolNow())), content, ...remark }
    store.selected = { ...store.selected!, [list]: [written, ...remarks()] }
    if (outcome !== 'kept') void store.refresh()
    sent()
  }
}

/** A question to the teacher, with pictures. */
export function useQuestion() {
  const session = useSession()
  const place = usePlace()
  const { form, clear } = keptForm(`lessonQuestion:${usePage().query.id}`, { content: '', images: [] as string[] })
  const { content } = toRefs(form)
  const pictures = shallowRef(form.images.map((address): AttachedPicture => ({ address, stored: Promise.resolve(address) })))
  const deliver = useDelivery('question', 'courseQuestion', () => {
    pictures.value = []
    clear()
  })

  /** Those that have arrived are kept with the text. */
  function hold(next: AttachedPicture[]): void {
    pictures.value = next
    form.images = next.flatMap(({ address }) => address ?? [])
  }

  const deleteImg = (picture: AttachedPicture): void => hold(pictures.value.filter((other) => other !== picture))

  async function attach(file: File): Promise<void> {
    const coming: AttachedPicture = { stored: uploadIcon(file) }
    hold([...pictures.value, coming])
    const address = await coming.stored
    if (address) hold(pictures.value.map((other) => (other === coming ? { ...coming, address } : other)))
    else deleteImg(coming)
  }

  /** The next one can be chosen while it is on its way. */
  const chooseImg = useAction(async () => {
    if (!(await askPermission('上传图片时需要访问您的相机、访问媒体权限'))) return
    const [file] = await choosePictures()
    if (file) void attach(file)
  })

  const send = useAction(async () => {
    const { moduleId, second: questionTime } = await place()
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
  const { text: content, clear } = keptDraft(`lessonNote:${usePage().query.id}`)
  const isHard = keptChoice('isHard', false)
  const deliver = useDelivery('note', 'courseNotes', clear)

  const send = useAction(async () => {
    const { moduleId, second: notesTime } = await place()
    if (!moduleId) throw '请选择观看课程'
    const note = { moduleId, notesTime }
    const hard = Number(isHard.value)
    await deliver({ ...note, content: content.value.trim(), isHard: String(hard) }, { ...note, isHard: hard })
  })

  return reactive({ content, isHard, send })
}
