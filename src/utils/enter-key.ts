/** By this code Safari tells that a key ends a word that is being composed. */
const COMPOSING = 229

/** Whether the Enter key means that the text is done: neither the end of a composed word nor a new line. */
export const endsText = ({ isComposing, keyCode, shiftKey }: KeyboardEvent): boolean => !isComposing && keyCode !== COMPOSING && !shiftKey
