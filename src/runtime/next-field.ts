import { endsText } from '@/utils/enter-key'

const TYPED = ':is(input:not([type=checkbox], [type=radio], [type=range]), textarea):not(:read-only)'

/** Fields whose page leaves the keyboard's key to us. */
const led = new WeakSet<HTMLInputElement>()

function nextField(field: HTMLInputElement): HTMLElement | undefined {
  const fields = [...(field.form?.querySelectorAll<HTMLElement>(TYPED) ?? [])]
  return fields[fields.indexOf(field) + 1]
}

/**
 * The keyboard's key leads to a form's next field, and closes the keyboard after the last: half filled in, nothing goes out. Only
 * where the field itself names another key, as those of logins and searches do, it sends its form.
 */
export function leadThroughForms(): void {
  addEventListener('focusin', ({ target: field }) => {
    if (!(field instanceof HTMLInputElement) || (field.enterKeyHint && !led.has(field))) return
    led.add(field)
    field.enterKeyHint = nextField(field) ? 'next' : 'done'
  })
  addEventListener('keydown', (event) => {
    const field = event.target as HTMLInputElement
    if (event.key !== 'Enter' || !led.has(field)) return
    event.preventDefault()
    if (!endsText(event)) return
    const next = nextField(field)
    if (next) next.focus()
    else field.blur()
  })
}
