// Keeps the app's own files on the phone, so that it opens without a network and every page of it does.
// The build fills in the names of the files.
const FILES = self.__FILES__
const CACHE = 'app'
/** How long a page waits for a newer copy of itself before the kept one serves. */
const PATIENCE = 2000

self.addEventListener('install', (event) => {
  event.waitUntil(
    caches.open(CACHE).then(async (cache) => {
      const kept = new Set((await cache.keys()).map(({ url }) => url))
      // Names below `assets` change with their content: what is there already is right.
      const missing = FILES.filter((file) => !file.startsWith('assets/') || !kept.has(new URL(file, self.location).href))
      await cache.addAll(missing)
    }),
  )
})

// Runs when no page of the former version is open any more.
self.addEventListener('activate', (event) => {
  event.waitUntil(
    caches.open(CACHE).then(async (cache) => {
      const wanted = new Set(FILES.map((file) => new URL(file, self.location).href))
      const old = (await cache.keys()).filter(({ url }) => !wanted.has(url))
      await Promise.all(old.map((request) => cache.delete(request)))
    }),
  )
})

self.addEventListener('fetch', (event) => {
  const { request } = event
  const file = request.url.split(/[?#]/)[0].replace(new URL('.', self.location).href, '')
  if (request.method !== 'GET') return
  // Also those of a newer version: its pages may be here before its own worker is.
  if (file.startsWith('assets/')) event.respondWith(keptFirst(request))
  else if (FILES.includes(file)) event.respondWith(newestFirst(request, file))
})

async function keptFirst(request) {
  return (await caches.match(request, { ignoreVary: true })) ?? fetch(request)
}

async function newestFirst(request, file) {
  const kept = await caches.match(request, { ignoreSearch: true, ignoreVary: true })
  const newest = fetch(request).then(async (reply) => {
    // A page is kept only together with the files that it needs, when the version is installed.
    if (reply.ok && !file.endsWith('.html')) await (await caches.open(CACHE)).put(request.url.split(/[?#]/)[0], reply.clone())
    return reply
  })
  if (!kept) return newest
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE, kept))
  return Promise.race([newest.catch(() => kept), patience])
}
