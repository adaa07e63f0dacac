import { defineStore } from 'pinia'
import { field, kept, useFields } from './fields'

/** Flags of what lies over the pages, and how the app was opened. */
export const useScreen = defineStore('screen', () => {
  const { setNotifyShow, ...fields } = useFields({
    themeName: kept('blue'),
    /** The network-failure panel covers the pages until calls work again. */
    timeoutShow: field(false),
    notifyShow: field(false),
    /** A new version of the app is there; its reminder shows while `updateClose` is 0. */
    update: field(false),
    updateClose: field(1),
    isNetWork: field(false),
    examPreview: field(0),
  })
  return { ...fields, setNotifyModal: setNotifyShow }
})
