/**
 * Writes one file into the browser's private file system. Only a worker can: iPhones before iOS 26 know no other way. The
 * first message names the file, its parts follow, and the last says whether it is to stay. Each is answered once it is done,
 * with what went wrong or with an empty text.
 */

export {}

/** On older iPhones some of these answer later. */
interface AccessHandle {
  truncate(size: number): void | Promise<void>
  write(part: Uint8Array, options: { at: number }): number
  flush(): void | Promise<void>
  close(): void | Promise<void>
}

const directory = navigator.storage.getDirectory()
let name = ''
let access: AccessHandle
let size = 0

async function open(fileName: string): Promise<void> {
  name = fileName
  const handle = await (await directory).getFileHandle(name, { create: true })
  access = await (handle as unknown as { createSyncAccessHandle(): Promise<AccessHandle> }).createSyncAccessHandle()
  await access.truncate(0)
}

function write(part: Uint8Array): void {
  // Where there is no room left Chrome answers a number that is larger than any part.
  if (access.write(part, { at: size }) !== part.length) throw new Error('no room left')
  size += part.length
}

async function close(stays: boolean): Promise<void> {
  if (stays) await access.flush()
  await access.close()
  if (!stays) await (await directory).removeEntry(name)
}

addEventListener('message', async ({ data }: MessageEvent<string | Uint8Array | boolean>) => {
  try {
    if (typeof data === 'string') await open(data)
    else if (typeof data === 'boolean') await close(data)
    else write(data)
    postMessage('')
  } catch (error) {
    postMessage(String(error))
  }
})
