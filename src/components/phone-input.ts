import { bareNumber } from '@/utils/account-rules'

const MOST_OF_CODE = 6

/** Bound to an `<input>`, or to a component around one, it takes what `read` finds in a pasted text, at most so many characters of it. */
export const pasted = (read: (text: string) => string, most: number) => ({
  // The browser would cut it off before it has been read.
  maxlength: undefined,
  // Before the model hears of it.
  onInputCapture({ target }: Event): void {
    const field = target as HTMLInputElement
    const value = read(field.value).slice(0, most)
    if (field.value !== value) field.value = value
  },
})

/** The number of a phone however it is pasted; `most` digits of it. */
export const phoneInput = (most = Infinity) => ({ type: 'tel', inputmode: 'numeric', autocomplete: 'tel-national', ...pasted(bareNumber, most) }) as const

/** The same for the code from an SMS, which the phone offers to fill in. */
export const codeInput = {
  inputmode: 'numeric',
  autocomplete: 'one-time-code',
  ...pasted((text) => text.replace(/[\s\p{Cf}]/gu, ''), MOST_OF_CODE),
} as const
