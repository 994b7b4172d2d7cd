import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Adds the worker that keeps the app's files on the phone, with their names. */
const keepFiles = (): Plugin => ({
  name: 'keep-files',
  apply: 'build',
  writeBundle({ dir = 'dist' }, bundle) {
    const files = ['login.html', 'index.html', 'config/config.json', 'img/main/2C.jpg', ...Object.keys(bundle).filter((name) => name.startsWith('assets/'))]
    const version = createHash('sha256').update(files.join())
    for (const file of Object.values(bundle)) if (file.type === 'asset' && file.fileName.endsWith('.html')) version.update(file.source)
    const source = readFileSync(at('./src/sw.js'), 'utf8')
      .replace('self.__FILES__', JSON.stringify(files))
      .replace('self.__VERSION__', JSON.stringify(version.digest('hex').slice(0, 12)))
    writeFileSync(`${dir}/sw.js`, source)
  },
})

/** Names on the login page what the home screen and the first page after it need: `login/main.ts` fetches that while the user types. */
const fetchAhead = (): Plugin => ({
  name: 'fetch-ahead',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(_, { path, bundle = {} }) {
      if (path !== '/login.html') return []
      const files = Object.values(bundle).filter(({ fileName }) => /^assets.(index|common|routes)-/.test(fileName))
      return files.map(({ fileName }) => ({ tag: 'link', attrs: { rel: 'later', href: `./${fileName}`, crossorigin: true } }))
    },
  },
})

/**
 * What many pages need comes in one file each for the start and for the time after it: on a weak line every
 * further file costs more than its bytes. Rooms from which the start takes anything have to be named.
 */
const SHARED = [
  { name: 'start', tags: ['$initial' as const], test: /src.(platform|app|services|filters|components|navigation|photos).|modulepreload/ },
  // The login page's look for a new version would otherwise fetch the common file for this one.
  { name: 'phone', test: /src.platform.phone.ts/ },
  { name: 'common', minShareCount: 7 },
]

export default defineConfig({
  base: './',
  plugins: [vue(), keepFiles(), fetchAhead()],
  resolve: { alias: { '@': at('./src') } },
  build: {
    // The last web view of Android 5. Older ones lack functions that no build adds.
    target: ['chrome95', 'safari15.4'],
    rolldownOptions: {
      input: { login: at('./login.html'), index: at('./index.html') },
      output: { codeSplitting: { groups: SHARED } },
    },
    reportCompressedSize: false,
    // The charts' kit, loaded with the first chart.
    chunkSizeWarningLimit: 600,
  },
  // The demo server answers the API and the environment file while `npm run dev` serves the screens.
  server: { proxy: { '^/(action|config|template|qz)/': { target: `http://localhost:${process.env.PORT || 8080}`, changeOrigin: false } } },
  worker: { format: 'es' },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  test: {
    include: ['src/**/*.test.ts', 'server/**/*.test.ts'],
    setupFiles: ['./src/test.setup.ts'],
    environment: 'happy-dom',
    // The first test of a file waits for all that it loads, on a slow machine too.
    testTimeout: 30_000,
    hookTimeout: 30_000,
  },
})
