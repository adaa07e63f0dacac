/** What a video tells with each of its events: where it is and how long it is, in seconds. */
export interface VideoEvent {
  detail: { currentTime: number; duration: number }
}
