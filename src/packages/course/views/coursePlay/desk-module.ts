import { reactive, ref, shallowRef } from 'vue'
import { choosePictures, toast } from '@/runtime'
import { useAction } from '@/services/action'
import { sendQuestion, writeNotes } from '@/services/course-study'
import { askPermission } from '@/services/permission'
import { uploadIcon } from '@/services/upload-image'
import { registerModuleCustom } from '@/store/page-module'
import { useSession } from '@/store/session'
import { useCoursePlayModule } from './course-play-module'

export const MOST_PICTURES = 3

interface AttachedPicture {
  /** Undefined while it is on its way. */
  address?: string
  /** The same once it has arrived; undefined when it couldn't be stored. */
  stored: Promise<string | undefined>
}

/** What the learner writes beside the film. It waits here while they look at another tab. */
export const useDeskModule = registerModuleCustom(
  'courseDeskModule',
  () => {
    const session = useSession()
    const store = useCoursePlayModule()

    /** What it is about: the lesson that plays, and its second. */
    const place = () => ({
      userId: session.uid,
      courseId: store.selected!.courseId,
      moduleId: store.player.lesson?.videoParams.chapterId ?? '',
      second: store.player.place.playTime,
    })

    const questionContent = ref('')
    const imgList = shallowRef<AttachedPicture[]>([])

    function deleteImg(picture: AttachedPicture): void {
      imgList.value = imgList.value.filter((other) => other !== picture)
    }

    async function attach(file: File): Promise<void> {
      const coming: AttachedPicture = { stored: uploadIcon(file) }
      imgList.value = [...imgList.value, coming]
      const address = await coming.stored
      if (address) imgList.value = imgList.value.map((other) => (other === coming ? { ...coming, address } : other))
      else deleteImg(coming)
    }

    const chooseImg = useAction(async () => {
      if (!(await askPermission('上传图片时需要访问您的相机、访问媒体权限'))) return
      const [file] = await choosePictures()
      // The next one can be chosen while it is on its way.
      if (file) void attach(file)
    })

    const ask = useAction(async () => {
      const pictures = await Promise.all(imgList.value.map(({ stored }) => stored))
      // The learner has heard which one is missing, and may not want to do without.
      if (pictures.includes(undefined)) return
      const { second: questionTime, ...about } = place()
      const question = { ...about, questionTime, type: 1, content: questionContent.value.trim(), img: pictures.join() }
      if ((await sendQuestion(question)).code !== 200) return
      questionContent.value = ''
      imgList.value = []
      void store.refresh()
    })

    const noteContent = ref('')
    const isHard = ref(false)

    const note = useAction(async () => {
      const { second: notesTime, ...about } = place()
      if (!about.moduleId) return void toast('请选择观看课程')
      const written = { ...about, notesTime, content: noteContent.value.trim(), isHard: isHard.value ? '1' : '0' }
      if ((await writeNotes(written)).code !== 200) return
      noteContent.value = ''
      void store.refresh()
    })

    return {
      question: reactive({ content: questionContent, imgList, chooseImg, deleteImg, send: ask }),
      note: reactive({ content: noteContent, isHard, send: note }),
    }
  },
  { showLoadding: false },
)
