/*
 * Builds the server from environment variables, opens its port, and prints the demo logins only
 * once listening has succeeded.
 */
import { fileURLToPath } from 'node:url'
import { buildServer } from './app.ts'
import { DEMO_PASSWORD, PEOPLE } from './seed/people.ts'

/**
 * With `||`, an empty PORT also gives 8080, as does 0.
 */
const port = Number(process.env.PORT || 8080)

const app = await buildServer({
  dataDir: process.env.DATA_DIR || './data',
  testSwitches: process.env.TEST_SWITCHES === '1',
  seed: process.env.SEED === 'bulk' ? 'bulk' : 'story',
  clientDir: fileURLToPath(new URL('../dist', import.meta.url)),
})

try {
  await app.listen({ port, host: '0.0.0.0' })
} catch (error) {
  const taken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE'
  console.error(taken ? `端口 ${port} 已被占用。请先停止占用它的程序，或用 PORT=8081 换一个端口。` : error)
  process.exit(1)
}

console.log(`演示服务器：http://localhost:${port}/login.html\n\n演示用户（密码均为 ${DEMO_PASSWORD}）：`)
for (const { login, name, about } of PEOPLE) if (about) console.log(`  ${login.padEnd(10)} ${name}  ${about}`)

// `once` drops the handler after its first call, so a second Ctrl+C ends the process even if
// closing hangs.
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void app.close().then(() => process.exit(0)))
