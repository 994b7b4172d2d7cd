import type { FastifyInstance } from 'fastify'
import config from './config.demo.json' with { type: 'json' }

const { messenger } = config.SETTINGS as { messenger?: { sdk: string } }

/** What a page may load, beside what lies on its own server. */
const SOURCES = {
  'default-src': "'self'",
  'script-src': `'self' ${messenger?.sdk ?? ''}`,
  // Vue and the map place their elements by style attributes.
  'style-src': "'self' 'unsafe-inline'",
  'font-src': "'self' data:",
  // Users choose their server, and settings name those of maps, addresses and photos.
  'img-src': '* data: blob:',
  'media-src': "'self' blob:",
  'connect-src': '* data: blob:',
  // Statements are signed on the page of an outside service, which nobody may read or change on its way.
  'frame-src': "'self' https:",
  'object-src': "'none'",
  'base-uri': "'none'",
  'form-action': "'self'",
  'frame-ancestors': "'none'",
}

const policy = (sources: Record<string, string>) => Object.entries(sources).map((part) => part.join(' ').trim()).join('; ')

const PAGE = policy(SOURCES)
/** SQLite is WebAssembly, for which web views of before 2022 know no narrower word. It runs in this worker alone. */
const WORKER = policy({ ...SOURCES, 'script-src': "'self' 'unsafe-eval'" })

/** Tells browsers what the pages of this server may do, so that a text that slips through as markup can do little. */
export function addProtectiveHeaders(app: FastifyInstance): void {
  app.addHook('onRequest', async ({ url }, reply) => {
    const isWorker = /\/assets\/database\.worker[^/]*\.js$/.test(url)
    // Scripts and styles obey the page that loads them; each is spared half a kilobyte.
    const isPart = !isWorker && /\/assets\/[^/]+\.(js|css)$/.test(url)
    reply.headers({
      ...(!isPart && { 'content-security-policy': isWorker ? WORKER : PAGE }),
      'x-content-type-options': 'nosniff',
      'referrer-policy': 'strict-origin-when-cross-origin',
    })
  })
}
