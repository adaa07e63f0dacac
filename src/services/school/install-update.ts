import { config } from '@/config'
import { downloadFile, installPackage, installPatch, isIos, log, modal, notice, openOutside, restartApp, storage, toast, type Progress } from '@/runtime'
import { useLearner } from '@/store/learner'
import { useScreen } from '@/store/screen'
import { toHex } from '@/utils/hex'
import { updateData } from './new-version'

const STORE_PAGE = 'https://apps.apple.com/cn/app/id'

async function hasDigest(file: Blob, digest = ''): Promise<boolean> {
  const bytes = new Uint8Array(await crypto.subtle.digest('SHA-256', await file.arrayBuffer()))
  return toHex(bytes) === digest.toLowerCase()
}

function finishUpdate(): void {
  useScreen().setUpdate(false)
  storage.set('updateClose', 1)
  if (config.host === config.testHost) useLearner().forgetExam()
}

interface Steps {
  onProgress: (percent: number) => void
  /** The patch is here and is the announced one. */
  onVerified: () => void
  signal: AbortSignal
}

async function handOverPackage(): Promise<void> {
  notice.hide()
  try {
    await installPackage()
  } catch (reason) {
    return void modal({ title: '提示', content: String(reason), showCancel: false })
  }
  void toast('下载成功，请安装更新包')
  finishUpdate()
}

async function applyPatch(patch: Blob, digest: string | undefined, onVerified: () => void): Promise<void> {
  try {
    if (!(await hasDigest(patch, digest))) throw new Error('not the announced patch')
    onVerified()
    await installPatch(patch)
  } catch (error) {
    log.error('patch', error)
    return void toast('更新失败')
  }
  finishUpdate()
  await restartApp()
}

/** Carries the offer out. A download that fails says nothing: the learner can still close the offer. */
export async function installUpdate({ onProgress, onVerified, signal }: Steps): Promise<void> {
  const { pkgUrl, wgtUrl = '', wgtSha256 } = updateData()
  if (pkgUrl && isIos()) {
    const storeId = /id(\d+)/.exec(pkgUrl)?.[1]
    return storeId ? openOutside(STORE_PAGE + storeId) : undefined
  }
  const options = { signal, onProgress: ({ percent }: Progress) => onProgress(percent) }
  const download = await downloadFile(pkgUrl || wgtUrl, options).catch(() => null)
  if (download?.status !== 200 || signal.aborted) return
  return pkgUrl ? handOverPackage() : applyPatch(download.file, wgtSha256, onVerified)
}
