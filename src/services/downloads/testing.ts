import type { DownloadItem } from '@/store/records'

/** For unit tests: a finished lesson, whose film lies at `film<id>`. */
export const finished = (id: number, own: Partial<DownloadItem> = {}): DownloadItem => ({
  chapterId: id,
  chapterName: `第${id}节`,
  courseId: 5,
  selectCourseId: 5,
  videoId: id,
  downloadStatus: 2,
  progress: 100,
  curMBytes: '',
  totalMBytes: '',
  downloadSpeed: '',
  videoPath: `film${id};video/mp4`,
  ...own,
})

/** A phone on whose disk these films lie, and nothing else. */
export function keepFilms(...ids: number[]): void {
  const files = new Map(ids.map((id) => [`film${id}`, new Blob(['film'])]))
  const directory = {
    getFileHandle: async (name: string) => ({ getFile: async () => files.get(name) ?? Promise.reject(new DOMException('', 'NotFoundError')) }),
    removeEntry: async (name: string) => void files.delete(name),
    keys: () => files.keys(),
  }
  Object.defineProperty(navigator, 'storage', { configurable: true, value: { getDirectory: async () => directory } })
}
