import { createApp } from 'vue'
import { coverPage } from './layers'
import { navigation } from './pages/navigation'
import { phone } from './phone'

interface Question {
  title: string
  content?: string
  picture?: string
  /** An address to try out. */
  link?: string
}

interface Asked extends Question {
  /** What each button says, by what it answers. */
  answers: Record<string, string>
  /** Label of a field to fill in; its text is then the answer of the first button. */
  field?: string
}

async function ask(name: string, question: Asked): Promise<string> {
  const preset = phone.outcomes[name]
  if (preset !== undefined) return preset
  const none = Object.keys(question.answers).at(-1)!
  const page = navigation.top()
  const { default: StandIn } = await import('./StandIn.vue')
  // Over another page it would seem to be about that one.
  if (navigation.top() !== page) return none
  return new Promise((resolve) => {
    const host = document.body.appendChild(document.createElement('div'))
    const onAnswer = (answer: string): void => {
      uncover()
      dialog.unmount()
      host.remove()
      resolve(answer)
    }
    const uncover = coverPage(() => onAnswer(none))
    const dialog = createApp(StandIn, { ...question, onAnswer })
    dialog.mount(host)
  })
}

/**
 * Plays what a browser can't do: the person says how the phone answers, unless `phone.outcomes[name]` has said so
 * beforehand. Who closes the dialog without a choice, or has left before it opens, gives the last answer, so that one should do nothing.
 */
export const standIn = <Outcome extends string>(name: string, question: Question & { answers: Record<Outcome, string> }): Promise<Outcome> =>
  ask(name, question) as Promise<Outcome>

/** The same for a text, such as that of a scanned code; empty when cancelled. */
export const standInText = (name: string, question: Question & { field: string }): Promise<string> =>
  ask(name, { ...question, answers: { text: '确定', '': '取消' } })
