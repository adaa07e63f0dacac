import { downloadFile, notice, openDocument } from '@/runtime'
import type { LectureFile } from './course-api'
import { getServerUrl } from './server'

/** The glyph of a file, by its ending; a kind that isn't known has none. */
export function glyphOf({ link }: LectureFile): 'pdf' | 'word' | 'ppt' | undefined {
  const ending = link.slice(link.lastIndexOf('.'))
  if (ending === '.pdf') return 'pdf'
  if (ending === '.doc' || ending === '.docx') return 'word'
  return ending === '.ppt' || ending === '.pptx' ? 'ppt' : undefined
}

/** Fetches a handout and shows it, for who owns the course. */
export async function lookFile({ link }: LectureFile): Promise<void> {
  // Where our services are secure the files are too, whatever their links say.
  const address = getServerUrl().startsWith('https:') ? link.replace('http://', 'https://') : link
  const answer = await notice.during(downloadFile(address).catch(() => undefined))
  if (answer?.status === 200) openDocument(answer.file)
}
