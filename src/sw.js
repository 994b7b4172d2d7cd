// Keeps the app's own files on the phone, so that it opens without a network and every page of it does.
// The build fills in the names of the files and the version that they make up.
const FILES = self.__FILES__
const CACHE = 'app-' + self.__VERSION__
/** How many files are fetched at a time: the user works on while a version arrives. */
const BATCH = 6
/** How long a page waits for a newer copy of itself before the kept one serves. */
const PATIENCE = 2000

const addressOf = (file) => new URL(file, self.location).href

// A version is complete before it serves; until then the former one does. What a cut has left of it is used again.
self.addEventListener('install', (event) => event.waitUntil(fill()))

async function fill() {
  const cache = await caches.open(CACHE)
  for (let at = 0; at < FILES.length; at += BATCH) {
    await Promise.all(FILES.slice(at, at + BATCH).map((file) => keep(cache, addressOf(file), file.startsWith('assets/'))))
  }
}

async function keep(cache, address, isLasting) {
  // Names below `assets` change with their content: what is here already, of whatever version, is right.
  const known = isLasting && (await caches.match(address, { ignoreVary: true }))
  const reply = known || (await fetch(address, { cache: 'no-cache' }))
  if (!reply.ok) throw new Error(`${address}: ${reply.status}`)
  await cache.put(address, reply)
}

// Runs when no page of the former version is open any more. The page that has brought the first one is served from now on, too.
self.addEventListener('activate', (event) => event.waitUntil(Promise.all([forgetFormer(), self.clients.claim()])))

async function forgetFormer() {
  const names = await caches.keys()
  await Promise.all(names.filter((name) => name !== CACHE).map((name) => caches.delete(name)))
}

self.addEventListener('fetch', (event) => {
  const { request } = event
  const address = request.url.split(/[?#]/)[0]
  const file = address.replace(addressOf('.'), '')
  if (request.method !== 'GET') return
  // Also those of a newer version: its pages may be here before its own worker is.
  if (file.startsWith('assets/')) event.respondWith(keptFirst(request))
  else if (FILES.includes(file)) event.respondWith(newestFirst(request, address))
})

async function keptFirst(request) {
  return (await caches.match(request, { ignoreVary: true })) ?? fetch(request)
}

async function newestFirst(request, address) {
  const cache = await caches.open(CACHE)
  const kept = await cache.match(address, { ignoreVary: true })
  const isPage = address.endsWith('.html')
  const newest = fetch(request).then(async (reply) => {
    // A gateway whose server is down answers too, and a network that wants a sign-in first shows a page for everything.
    const isRight = reply.ok && (isPage || !/html/.test(reply.headers.get('content-type')))
    // A page is kept only together with the files that it needs, when its version is installed.
    if (isRight && !isPage) await cache.put(address, reply.clone())
    return isRight || !kept ? reply : kept
  })
  if (!kept) return newest
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE, kept))
  return Promise.race([newest.catch(() => kept), patience])
}
