import { reactive, ref, shallowRef } from 'vue'
import { choosePictures, toast } from '@/runtime'
import { useAction } from '@/services/action'
import { sendQuestion, writeNotes } from '@/services/course-study'
import { askPermission } from '@/services/permission'
import { uploadIcon } from '@/services/upload-image'
import { useSession } from '@/store/session'
import { useCoursePlayModule } from './course-play-module'

export const MOST_PICTURES = 3

interface AttachedPicture {
  /** Undefined while it is on its way. */
  address?: string
  /** The same once it has arrived; undefined when it couldn't be stored. */
  stored: Promise<string | undefined>
}

/** What a remark is about: the lesson that plays, and its second. */
function usePlace() {
  const session = useSession()
  const store = useCoursePlayModule()
  return () => ({
    about: {
      userId: session.uid,
      courseId: store.selected!.courseId,
      moduleId: store.player.lesson?.videoParams.chapterId ?? '',
    },
    second: store.player.place.playTime,
  })
}

/** A question to the teacher, with pictures. */
export function useQuestion() {
  const store = useCoursePlayModule()
  const place = usePlace()
  const content = ref('')
  const pictures = shallowRef<AttachedPicture[]>([])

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
    const { about, second: questionTime } = place()
    const addresses = await Promise.all(pictures.value.map(({ stored }) => stored))
    // The learner has heard that one couldn't be stored, and may not want to do without it.
    if (addresses.includes(undefined)) return
    const { code } = await sendQuestion({ ...about, questionTime, type: 1, content: content.value.trim(), img: addresses.join() })
    if (code !== 200) return
    content.value = ''
    pictures.value = []
    void store.refresh()
  })

  return reactive({ content, pictures, chooseImg, deleteImg, send })
}

/** What the learner writes down for themself. */
export function useNote() {
  const store = useCoursePlayModule()
  const place = usePlace()
  const content = ref('')
  const isHard = ref(false)

  const send = useAction(async () => {
    const { about, second: notesTime } = place()
    if (!about.moduleId) return void toast('请选择观看课程')
    const { code } = await writeNotes({ ...about, notesTime, content: content.value.trim(), isHard: isHard.value ? '1' : '0' })
    if (code !== 200) return
    content.value = ''
    void store.refresh()
  })

  return reactive({ content, isHard, send })
}
