import { defineConfig } from 'vitest/config'

// The server's today is that of the phones.
process.env.TZ = 'Asia/Shanghai'

export default defineConfig({
  test: {
    include: ['e2e/**/*.test.ts'],
    globalSetup: 'e2e/setup.ts',
    environment: 'node',
    // A slow machine takes its time; what is broken ends earlier by the browser's own limits.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    maxWorkers: 4,
    // A real browser on a busy machine is sometimes late in ways that no phone is; what is broken fails twice.
    retry: 1,
    // A busy machine takes its time; what is awaited ends the wait.
    expect: { poll: { timeout: 10_000 } },
  },
})
