import { standInText } from './stand-in'

/** The text of a scanned code; empty when the scan was cancelled or failed. */
export const scanCode = (): Promise<string> => standInText('scan', { title: '扫一扫', field: '码里的内容' })
