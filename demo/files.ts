import { readFile } from 'node:fs/promises'
import type { RequestListener } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { brotliCompressSync, constants } from 'node:zlib'
import { Reply, send } from './http'

const TYPES: Record<string, string> = {
  '.html': 'text/html;charset=UTF-8',
  '.js': 'text/javascript;charset=UTF-8',
  '.css': 'text/css;charset=UTF-8',
  '.json': 'application/json;charset=UTF-8',
  '.svg': 'image/svg+xml;charset=UTF-8',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.mp4': 'video/mp4',
}

interface File {
  body: Buffer
  packed?: Buffer
}

const notFound = new Reply(404, 'Not found', { 'content-type': 'text/plain' })

/** Serves the files of `folder` below `base`, packed once; an address without a file name gets `index`. */
export function serveFiles(base: string, folder: string, index?: string): RequestListener {
  const files = new Map<string, Promise<File>>()

  async function load(name: string): Promise<File> {
    const body = await readFile(join(folder, name))
    if (!/\.(js|css|html|svg|json)$/.test(name)) return { body }
    return { body, packed: brotliCompressSync(body, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }) }
  }

  return async (request, response) => {
    const { pathname } = new URL(request.url ?? '/', 'http://localhost')
    const wanted = normalize('/' + pathname.slice(base.length))
    const name = extname(wanted) ? wanted : index
    if (!pathname.startsWith(base) || !name) return send(request, response, notFound)
    if (!files.has(name)) files.set(name, load(name))
    try {
      const { body, packed } = await files.get(name)!
      const usePacked = packed && /\bbr\b/.test(String(request.headers['accept-encoding']))
      const headers: Record<string, string> = {
        'content-type': TYPES[extname(name)] ?? 'application/octet-stream',
        'cache-control': name.startsWith('/assets/') ? 'public,max-age=31536000,immutable' : 'no-cache',
      }
      if (usePacked) headers['content-encoding'] = 'br'
      send(request, response, new Reply(200, usePacked ? packed : body, headers))
    } catch {
      files.delete(name)
      send(request, response, notFound)
    }
  }
}
