/** What a video tells with each of its events: where it is and how long it is, in seconds. */
export interface VideoEvent {
  detail: { currentTime: number; duration: number }
}

export type TellVideoEvent = (
  name:
    | 'play'
    /** The learner pauses it, or has to start it: a browser may refuse to do that by itself. */
    | 'pause'
    /** It can't be played, though there is a network. The video says so, and offers another try. */
    | 'error'
    | 'loadedmetadata'
    | 'timeupdate'
    | 'ended',
  event: VideoEvent,
) => void
