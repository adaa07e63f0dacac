import { defineStore } from 'pinia'
import type { Receiver } from '@/runtime/video/receivers'
import type { Id } from '@/utils/ids'
import { field, useFields } from './fields'

/** What the video player and the casting pages tell each other. */
export const usePlayer = defineStore('player', () => {
  const { setIsPushing, setPlayUrl, setPushStatus, ...fields } = useFields({
    /** A video is being cast to a TV: that of this lesson. */
    isPushing: field(false),
    pushedLesson: field<{ id: Id; title: string } | undefined>(undefined),
    playUrl: field(''),
    devices: field<Receiver[]>([]),
    /** The search for devices runs; false shows that none was found. */
    searchStatus: field(true),
    /** False once casting to the chosen device has failed. */
    pushStatus: field(true),
  })

  return {
    ...fields,
    setIsPushingStatus: setIsPushing,
    savePlayUrl: setPlayUrl,
    setPushingStatus: setPushStatus,
  }
})
