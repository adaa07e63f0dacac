import { computed, reactive } from 'vue'
import { orNothing } from '@/calls'
import { forMember, handedOver, handOver, useAnswer } from '@/page'
import { readNotice, type SystemNotice } from '@/services/account/notices'
import { useSession } from '@/store/session'
import { readJson } from '@/utils/json'
import { isRecord, rowsIn } from '@/utils/records'
import { addReadNumber, getArticle, schoolText } from './articles'

/** What a page that shows a text of the school is opened with: an article, or with `msgFlag` a message to the member. */
export interface ArticleQuery {
  newsId: string
  /** The lesson that consists of an article. */
  modelId: string
  msgFlag: string
  msgId: string
  /** As the list has it, so that the head is there at once. */
  title: string
  time: string
  /** How often an article was read. */
  number: string
}

interface NoticeFile {
  name?: string
  link?: string
  url?: string
}

const TEXT = 'news-detail'
const FILES = 'noticeFiles'

/** Leaves a message for the page that shows it. */
export function handNotice({ id, noticeContent, noticeFiles }: SystemNotice): void {
  handOver(TEXT, forMember(id), noticeContent ?? '')
  handOver(FILES, forMember(id), noticeFiles ?? '')
}

function filesIn(json: string): { name?: string; address: string }[] {
  const files = (rowsIn(readJson<NoticeFile[]>(json)) ?? []).filter(isRecord)
  return files.map(({ name, link, url }: NoticeFile) => ({ name, address: link || url || '' })).filter(({ address }) => address)
}

export type ShownArticle = ReturnType<typeof useShownArticle>

/** The text that a page was opened for, which counts as read with that. */
export function useShownArticle({ newsId, modelId, msgFlag, msgId, title, time, number }: Partial<ArticleQuery>) {
  const session = useSession()
  const article = newsId ? { newsId } : modelId ? { modelId } : undefined
  const id = !article && msgFlag ? msgId : undefined
  const [text, files] = [TEXT, FILES].map((name) => (id ? handedOver(name, forMember(id)) : ''))
  const news = useAnswer(getArticle, () => article, { whenMissing: true })
  const notice = useAnswer(readNotice, () => (id && session.isLogin ? { id } : undefined), { covers: Boolean(id && !text), whenMissing: true })
  if (newsId) void addReadNumber({ newsId }).catch(orNothing)

  return reactive({
    answer: article ? news : notice,
    isThere: computed(() => Boolean(news.data || notice.data || text)),
    /** A message, and nobody is signed in whose it could be. */
    isClosed: computed(() => Boolean(id) && !session.isLogin),
    title: computed(() => title ?? news.data?.title ?? notice.data?.noticeTitle),
    time: computed(() => time ?? news.data?.createTime ?? notice.data?.sendTime),
    number: computed(() => (article ? (number ?? (news.data && (news.data.readNum ?? 0))) : undefined)),
    remark: computed(() => schoolText(news.data?.remark ?? notice.data?.noticeContent ?? text)),
    files: computed(() => filesIn(notice.data?.noticeFiles ?? files!)),
  })
}
