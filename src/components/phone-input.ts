import { bareNumber } from '@/utils/account-rules'

/** Bound to an `<input>`, or to a component around one, it takes the number of a phone however that is pasted; `most` digits of it. */
export const phoneInput = (most = Infinity) => ({
  type: 'tel',
  inputmode: 'numeric',
  autocomplete: 'tel-national',
  // The browser would cut off a pasted one before it has been read.
  maxlength: undefined,
  // Before the model hears of it.
  onInputCapture({ target }: Event): void {
    const field = target as HTMLInputElement
    const number = bareNumber(field.value).slice(0, most)
    if (field.value !== number) field.value = number
  },
} as const)
