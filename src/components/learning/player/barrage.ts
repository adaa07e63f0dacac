import { reactive } from 'vue'
import { toast } from '@/runtime'
import type { BarrageItem } from '@/runtime/video/barrage-line'

/** What the view of the video cloud does for comments; the first two an iPhone's alone. */
interface BarrageView {
  barrageInit?(): void
  setBarrageVideoId?(videoId: string): void
  associationWithTimeDidChange(second: number): unknown
  sendBarrageWithBarrage(item: BarrageItem): unknown
}

export const barrageColors = ['#FFFFFF', '#999999', '#E6151E', '#9D22B1', '#3D50B6', '#03A9F4', '#009688', '#259B24', '#8BC34A']

const COOLDOWN = 5
const SECOND_MS = 1000

/** What the picture shows of them. */
interface Overlay {
  add(item: BarrageItem): void
  clean(): void
}

interface Player {
  view(): BarrageView | null
  /** There only while the learner wants to see comments. */
  overlay(): Overlay | null
  second(): number
  after(ms: number, job: () => void): unknown
}

/** The comments of one player, shown over its picture when their second comes, and the learner's own. */
export function useBarrage({ view, overlay, second, after }: Player) {
  /** What has come and isn't shown yet. */
  let barrageList: BarrageItem[] = []
  let film = ''
  /** The one that the awaited comment is about. */
  let commented = ''
  const barrage = reactive({
    /** The picture shows them. */
    barrageOpen: false,
    /** In percent. */
    barrageOpacity: 100,
    /** In units of 750 to the width. */
    barrageFontSize: 28,
    /** In ms, from one side of the picture to the other. */
    barrageSpeed: 10_000,
    /** How much of the picture's height they may take, in percent. */
    barrageArea: 100,
    /** The field for a comment. */
    showFixedFooter: false,
    text: '',
    activeColorIndex: 0,
    /** The comment whose answer is awaited. */
    sending: undefined as BarrageItem | undefined,
    /** In seconds, until the field can be opened again. */
    barrageSendDisabledTime: 0,
  })

  function resetBarrageList(): void {
    barrageList = []
    overlay()?.clean()
  }

  /** With each look at where the film is. What is due while nobody wants to see it is gone. */
  function postBarrageTime(): void {
    void view()?.associationWithTimeDidChange(second())
    const isDue = ({ pt }: BarrageItem): boolean => typeof pt === 'number' && pt / 1000 - second() <= 1
    for (const item of barrageList) if (isDue(item)) overlay()?.add(item)
    barrageList = barrageList.filter((item) => !isDue(item))
  }

  /** The view has prepared the film, perhaps anew: then its comments come anew too. */
  function initBarrage(videoId: string): void {
    film = videoId
    resetBarrageList()
    view()?.barrageInit?.()
    view()?.setBarrageVideoId?.(videoId)
  }

  /** Right after a comment it neither opens nor closes. */
  function handleToggleFixedFooter(): void {
    if (!barrage.barrageSendDisabledTime) barrage.showFixedFooter = !barrage.showFixedFooter
  }

  function handleBarrageSend(): void {
    if (barrage.sending || barrage.barrageSendDisabledTime) return
    handleToggleFixedFooter()
    if (!barrage.text.trim()) return void toast('请输入内容')
    const fc = `0x${barrageColors[barrage.activeColorIndex]!.slice(1).toLowerCase()}`
    barrage.sending = { content: barrage.text, fc, pt: second() * 1000 }
    commented = film
    void view()?.sendBarrageWithBarrage(barrage.sending)
  }

  function barrageSendCountDown(): void {
    if (barrage.barrageSendDisabledTime) after(SECOND_MS, () => (barrage.barrageSendDisabledTime--, barrageSendCountDown()))
  }

  function onSendBarrageSuccess(): void {
    const sent = barrage.sending!
    barrage.sending = undefined
    void toast('发送成功')
    if (commented === film) overlay()?.add({ ...sent, pt: second() * 1000, self: true })
    // Another one may have been begun meanwhile.
    if (barrage.text === sent.content) barrage.text = ''
    barrage.barrageSendDisabledTime = COOLDOWN
    barrageSendCountDown()
  }

  function onSendBarrageError(): void {
    barrage.sending = undefined
    void toast('发送失败')
  }

  return Object.assign(barrage, {
    resetBarrageList,
    postBarrageTime,
    initBarrage,
    onBarrageList: (list: BarrageItem[]): void => void (barrageList = list),
    handleToggleFixedFooter,
    handleBarrageSend,
    onSendBarrageSuccess,
    onSendBarrageError,
  })
}

export type PlayerBarrage = ReturnType<typeof useBarrage>
