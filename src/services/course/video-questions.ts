import { endpoint, outcomeOf } from '@/calls'
import type { Id } from '@/utils/ids'
import { isRecord, rowsIn } from '@/utils/records'
import { newest } from '@/utils/time'

interface Option {
  content: string
  isright: boolean
}

/** A short exercise in the middle of a film. */
export interface VideoQuestion {
  /** The second at which it is asked, and the one from which its answer is explained. */
  showtime: number
  backtime: number
  content: string
  options: Option[]
  /** 1: it may be skipped. */
  isjump: number
  /** 1: a wrong answer will do to go on. */
  keepplay: number
  explaininfo?: string
}

type QuestionRecord = Omit<VideoQuestion, 'options'> & { answers: string }

const videoQuestions = endpoint<QuestionRecord[] | null>('GET', '/api-pro/school/course/videoQuestions', {
  reads: { showtime: 'number', backtime: 'number', isjump: 'number', keepplay: 'number' },
})

function optionsIn(answers: string): Option[] {
  try {
    const rows = rowsIn<Record<string, unknown>>(JSON.parse(answers)) ?? []
    return rows.filter(isRecord).map(({ content, isright }) => ({ content: String(content), isright: Number(isright) === 1 }))
  } catch {
    return []
  }
}

/** What nobody can answer isn't asked. Of two at the same second the later one is. */
const readQuestions = (rows: QuestionRecord[]): Map<number, VideoQuestion> =>
  new Map(
    rows
      .map((row) => ({ ...row, options: optionsIn(row.answers) }))
      .filter(({ options }) => options.length)
      .map((question) => [question.showtime, question]),
  )

/** Whether exactly the right options have been chosen, by their places. */
export const isRight = ({ options }: VideoQuestion, chosen: Set<number>): boolean => options.every(({ isright }, place) => isright === chosen.has(place))

/** In ms. So long a service that has failed isn't asked again. */
const REST = 3000

/** The questions of the lesson that plays. Each is due when play passes its second; a jump past it asks nothing. */
export function createVideoQuestions() {
  const ask = newest(async (chapterId?: Id) => (chapterId ? outcomeOf(videoQuestions({ chapterId }, { quiet: true })) : undefined))
  /** By their seconds; undefined until they are there. */
  let open: Map<number, VideoQuestion> | undefined
  /** They couldn't be had: asks once more. */
  let askAgain: (() => void) | undefined
  /** The first second that play hasn't reached. */
  let next = 0

  async function load(chapterId?: Id): Promise<void> {
    open = askAgain = undefined
    const outcome = await ask(chapterId)
    if (outcome && !outcome.refusal) open = readQuestions(rowsIn(outcome.data) ?? [])
    else if (outcome) {
      const failedAt = Date.now()
      askAgain = () => void (Date.now() - failedAt > REST && load(chapterId))
    }
  }

  return {
    /** Of another lesson, or of none. */
    load,
    jump(second: number): void {
      next = Math.ceil(second)
    },
    /** Play has come this far: what is to be asked now? */
    reach(second: number): VideoQuestion | undefined {
      if (!open) return void askAgain?.()
      const now = Math.floor(second)
      const due = Array.from(open.keys()).filter((showtime) => showtime >= next && showtime <= now)
      const asked = due.length ? open.get(Math.min(...due)) : undefined
      next = (asked?.showtime ?? now) + 1
      return asked
    },
    /** It isn't asked again. */
    settle: ({ showtime }: VideoQuestion): void => void open?.delete(showtime),
  }
}
