/** Everything the demo school remembers; a restart starts afresh. */
export interface State {
  members: Map<number, { userId: number }>
}

export function createState(): State {
  return { members: new Map() }
}
