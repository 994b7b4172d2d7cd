import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig({
  base: './',
  plugins: [vue()],
  resolve: { alias: { '@': at('./src') } },
  build: {
    // The last web view of Android 5. Older ones lack functions that no build adds.
    target: ['chrome95', 'safari15.4'],
    rolldownOptions: { input: { login: at('./login.html'), index: at('./index.html') } },
    reportCompressedSize: false,
  },
  // The demo server answers the API and the environment file while `npm run dev` serves the screens.
  server: { proxy: { '^/(action|config|template)/': { target: 'http://localhost:8080', changeOrigin: false } } },
  worker: { format: 'es' },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  test: {
    include: ['src/**/*.test.ts', 'server/**/*.test.ts'],
    setupFiles: ['./src/test.setup.ts'],
    environment: 'happy-dom',
  },
})
