import { computed, reactive } from 'vue'
import type { Params, Reply } from '@/calls/request'
import { useAnswer, type Call, type Loaded } from '@/page/answers'
import { forMember, handedHere, handOver } from '@/page/hand-over'
import { readNotice, type SystemNotice } from '@/services/account/notices'
import type { Id } from '@/utils/ids'
import { isRecord, rowsIn } from '@/utils/records'
import { addReadNumber, getArticle, schoolText } from './articles'

/** What a page that shows a text of the school is opened with: an article, or with `msgFlag` a message to the member. */
export interface ArticleQuery {
  newsId: string
  msgFlag: string
  msgId: string
  /** As the list has it, so that the head is there at once. */
  title: string
  time: string
  /** How often it was read. */
  number: string
}

interface NoticeFile {
  name?: string
  link?: string
  url?: string
}

interface Article {
  title?: string
  time?: string
  number?: number | string
  /** The text, as HTML. */
  remark?: string | null
  /** As JSON. */
  files?: string | null
}

export interface ShownArticle extends Omit<Article, 'files'> {
  remark: string
  /** Its text is, which may be empty. */
  isThere: boolean
  files: { name?: string; address: string }[]
  answer: Loaded & { data: Article | undefined }
}

const TEXT = 'news-detail'
const FILES = 'noticeFiles'

/** Leaves a message for the page that shows it. */
export function handNotice({ id, noticeContent, noticeFiles }: SystemNotice): void {
  handOver(TEXT, forMember(id), noticeContent ?? '')
  handOver(FILES, forMember(id), noticeFiles ?? '')
}

function filesIn(json: string | null | undefined): ShownArticle['files'] {
  try {
    const files = rowsIn(JSON.parse(json || '[]') as NoticeFile[]) ?? []
    return files.filter(isRecord).flatMap(({ name, link, url }: NoticeFile) => ({ name, address: link || url || '' })).filter(({ address }) => address)
  } catch {
    return []
  }
}

const answering =
  <Data>(call: Call<Data | null>, read: (data: Data) => Article): Call<Article | null> =>
  async (params, flags) => {
    const reply = await call(params, flags)
    const data = reply.data && read(reply.data)
    return { ...reply, data, rows: data } as Reply<Article | null>
  }

const news = answering(getArticle, ({ title, createTime, readNum, remark }) => ({ title, time: createTime ?? undefined, number: readNum ?? 0, remark }))
const notice = answering(readNotice, ({ noticeTitle: title, sendTime: time, noticeContent: remark, noticeFiles: files }) => ({ title, time, remark, files }))

/** The text that a page is opened for; that counts as a reading of it. */
export function useShownArticle({ newsId, msgFlag, msgId, title, time, number }: Partial<ArticleQuery>): ShownArticle {
  const id: Id | undefined = newsId || !msgFlag ? undefined : msgId
  const handed: Article = id ? { remark: handedHere(TEXT, forMember(id)), files: handedHere(FILES, forMember(id)) } : {}
  const asked = (): Params | undefined => (newsId ? { newsId } : id ? { id } : undefined)
  const answer = useAnswer(newsId ? news : notice, asked, { covers: Boolean(id && !handed.remark), once: true })
  if (newsId) void addReadNumber({ newsId })

  const shown = computed(() => answer.data ?? handed)
  return reactive({
    answer,
    title: computed(() => title ?? shown.value.title),
    time: computed(() => time ?? shown.value.time),
    number: computed(() => (id ? undefined : (number ?? shown.value.number))),
    isThere: computed(() => Boolean(answer.data || handed.remark)),
    remark: computed(() => schoolText(shown.value.remark ?? '')),
    files: computed(() => filesIn(shown.value.files)),
  }) as ShownArticle
}
