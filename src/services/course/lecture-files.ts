import { secure, unanswered } from '@/calls'
import { useAction, type Action } from '@/page'
import { downloadFile, log, NoAnswer, notice, openDocument, usePage } from '@/runtime'
import { keepDownload, NotKept, openKept } from '@/runtime/kept-files'
import { unlisted, useDownloads } from '@/store/downloads'

export interface LectureFile {
  link: string
  name: string
}

/** The glyph of a file, by its ending; a kind that isn't known has none. */
export function glyphOf({ link }: LectureFile): 'pdf' | 'word' | 'ppt' | undefined {
  const ending = link.slice(link.lastIndexOf('.'))
  if (ending === '.pdf') return 'pdf'
  if (ending === '.doc' || ending === '.docx') return 'word'
  return ending === '.ppt' || ending === '.pptx' ? 'ppt' : undefined
}

/** As it is called on the phone. */
const nameOf = (link: string): string => link.slice(link.lastIndexOf('/') + 1)

/** As such come error pages, and the login page of a Wi-Fi, whatever has been asked for. */
const PAGE = /^(text\/(html|xml)|application\/(json|xml|xhtml\+xml))$/

async function isPage(file: Blob, link: string): Promise<boolean> {
  if (link.endsWith('.pdf')) return !(await file.slice(0, 1024).text()).includes('%PDF')
  return PAGE.test(file.type) && !/\.(html?|xml|json)$/.test(link)
}

/** What lies at a kept path, if it is the file. */
async function readKept(path: string, link: string): Promise<Blob | undefined> {
  const file = await openKept(path)
  return file && !(await isPage(file, link)) ? file : undefined
}

/** Found by its whole link: files of other courses have the same name. */
async function findKept(link: string): Promise<Blob | undefined> {
  const kept = useDownloads().downloadNotes.find((saved) => saved.link === link)
  return kept && readKept(kept.filePath, link).catch(() => undefined)
}

/** Downloads the file to stay on the phone; where that keeps nothing, it can be read all the same. */
async function fetchFile(link: string): Promise<Blob | undefined> {
  const address = secure(link)
  unlisted.add(link)
  try {
    const { path: filePath } = await keepDownload(address, link)
    const kept = filePath && (await readKept(filePath, link))
    if (!kept) return undefined
    const downloads = useDownloads()
    const others = downloads.downloadNotes.filter((saved) => saved.link !== link)
    downloads.setDownloadNotes([...others, { name: nameOf(link), link, filePath }])
    return kept
  } catch (error) {
    if (!(error instanceof NotKept)) throw error
    log.info('not kept', error.message)
    const { status, file } = await downloadFile(address)
    return status === 200 && !(await isPage(file, link)) ? file : undefined
  } finally {
    unlisted.delete(link)
  }
}

/** Opens a lecture file for who owns the course. From then on it needs no network. `downloaded` hears of each that did. */
export function useLectureFiles<File extends LectureFile>(downloaded?: (file: File) => unknown): Action<[file: File]> {
  const page = usePage()
  return useAction(
    async (wanted) => {
      const { link } = wanted
      const kept = await findKept(link)
      let file = kept
      if (!file) {
        const hideNotice = notice.show()
        file = await fetchFile(link)
          .catch((error: unknown) => Promise.reject(error instanceof NoAnswer ? unanswered() : error))
          .finally(hideNotice)
      }
      if (!file) throw '讲义打开失败'
      // Who has gone on meanwhile finds it on the phone.
      if (!page.isFront()) return
      await openDocument(file, nameOf(link))
      if (!kept) downloaded?.(wanted)
    },
    ({ link }) => link,
  )
}
