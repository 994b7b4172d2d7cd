import { existsSync } from 'node:fs'
import { readdir, readFile, rename, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import fastifyStatic from '@fastify/static'
import type { FastifyInstance } from 'fastify'

const COMPRESSIBLE = /\.(html|js|css|svg|json|wasm)$/
const YEAR = 365 * 24 * 3600

/** Serves the server's own pictures and, when it has been built, the client. */
export async function serveFiles(app: FastifyInstance, dirs: { assets: string; client?: string }): Promise<void> {
  await app.register(fastifyStatic, { root: dirs.assets, prefix: '/action/assets/', maxAge: '1d' })
  if (!dirs.client || !existsSync(dirs.client)) return
  await compressAll(dirs.client)
  await app.register(fastifyStatic, {
    root: dirs.client,
    decorateReply: false,
    preCompressed: true,
    cacheControl: false,
    setHeaders: (reply, path) => {
      // The build puts a hash of the content into the names below `assets`.
      const hashed = /[\\/]assets[\\/]/.test(path)
      reply.setHeader('cache-control', hashed ? `public, max-age=${YEAR}, immutable` : 'no-cache')
      reply.setHeader('vary', 'accept-encoding')
    },
  })
}

/** Lays a compressed copy beside every file that lacks one; a new build removes them. */
async function compressAll(dir: string): Promise<void> {
  const files = new Set(await readdir(dir, { recursive: true }))
  const copies = [
    ['.br', (data: Buffer) => promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } })],
    ['.gz', (data: Buffer) => promisify(gzip)(data)],
  ] as const
  await Promise.all(
    [...files].filter((file) => COMPRESSIBLE.test(file)).flatMap((file) =>
      copies.filter(([ending]) => !files.has(file + ending)).map(async ([ending, compress]) => {
        const path = join(dir, file)
        const temporary = `${path}${ending}.${process.pid}`
        await writeFile(temporary, await compress(await readFile(path)))
        await rename(temporary, path + ending)
      }),
    ),
  )
}
