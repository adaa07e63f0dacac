/*
 * Carries out an update in one of three ways: it opens the store page on iOS when there is a
 * package address, hands a downloaded package to the installer, or checks a patch, installs it and
 * restarts the app. The last two share one download and end in finishUpdate only when they
 * succeed; a failed installation is noted through noteFailed instead.
 */
import { getServerUrl } from '@/calls'
import { config } from '@/config'
import { downloadFile, installPackage, installPatch, isIos, log, modal, notice, openOutside, restartApp, storage, toast, type Progress } from '@/runtime'
import { useLearner } from '@/store/learner'
import { useScreen } from '@/store/screen'
import { toHex } from '@/utils/hex'
import { fileOf, noteFailed, updateData, type UpdateData } from './new-version'

const STORE_PAGE = 'https://apps.apple.com/cn/app/id'

/** Nobody can have changed it on its way: it comes from the school's own server, or is known by its digest. */
async function isGenuine(patch: Blob, { wgtUrl = '', wgtSha256 }: UpdateData): Promise<boolean> {
  // With a digest the patch's content decides alone, wherever it came from. Without one its
  // address decides: a relative one resolves against the server and so shares its origin.
  if (wgtSha256) return toHex(new Uint8Array(await crypto.subtle.digest('SHA-256', await patch.arrayBuffer()))) === wgtSha256.toLowerCase()
  const server = new URL(getServerUrl())
  return new URL(wgtUrl, server).origin === server.origin && (server.protocol === 'https:' || server.hostname === 'localhost')
}

function finishUpdate(): void {
  useScreen().setUpdate(false)
  storage.set('updateClose', 1)
  if (config.host === config.testHost) useLearner().forgetExam()
}

interface Steps {
  onProgress: (percent: number) => void
  /** The patch is here and is genuine. */
  onVerified: () => void
  signal: AbortSignal
}

async function handOverPackage(): Promise<void> {
  notice.hide()
  try {
    await installPackage()
  } catch (reason) {
    noteFailed()
    return void modal({ title: '提示', content: String(reason), showCancel: false })
  }
  void toast('下载成功，请安装更新包')
  finishUpdate()
}

async function applyPatch(patch: Blob, onVerified: () => void): Promise<void> {
  try {
    if (!(await isGenuine(patch, updateData()))) throw new Error('not the school’s patch')
    // Reported after the check but before installing, so the caller knows of it while installPatch
    // is still running.
    onVerified()
    await installPatch(patch)
  } catch (error) {
    log.error('patch', error)
    noteFailed()
    return void toast('更新失败')
  }
  // The update is recorded before the restart, since code after that may no longer run.
  finishUpdate()
  await restartApp()
}

/** Carries the offer out. A download that fails says nothing: the learner can still close the offer. */
export async function installUpdate({ onProgress, onVerified, signal }: Steps): Promise<void> {
  const { pkgUrl } = updateData()
  if (pkgUrl && isIos()) {
    // An address ending in id123 gives 123; one without such a number opens nothing.
    const storeId = /id(\d+)/.exec(pkgUrl)?.[1]
    return storeId ? openOutside(STORE_PAGE + storeId) : undefined
  }
  const options = { signal, onProgress: ({ percent }: Progress) => onProgress(percent) }
  const download = await downloadFile(fileOf(updateData()), options).catch(() => null)
  // A failed download is null here and stops like any status but 200. An abort is looked at once
  // more, so that a file which has just arrived isn't installed after it.
  if (download?.status !== 200 || signal.aborted) return
  return pkgUrl ? handOverPackage() : applyPatch(download.file, onVerified)
}
