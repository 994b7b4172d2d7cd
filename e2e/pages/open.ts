import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { build } from 'vite'
import { openWorld } from '../world.ts'

/**
 * A world for tests of single components. A component is shown by a small screen of its own beside
 * this file; the app's own build knows nothing of them.
 */
export async function openComponents() {
  const outDir = await mkdtemp(join(tmpdir(), 'pages-'))
  const input = fileURLToPath(new URL('./page.html', import.meta.url))
  await build({ logLevel: 'warn', build: { outDir, target: 'esnext', rolldownOptions: { input } } })
  process.env.DIST = outDir
  const world = await openWorld()

  return {
    ...world,
    /** Signs the user in and shows the component. */
    async show(page: Page, component: string, login: string): Promise<void> {
      const form = { j_username: login, j_password: 'demo123' }
      const reply = await page.request.post(`${world.url}/action/mobile/user/login`, { form })
      const { result } = (await reply.json()) as { result: object }
      await page.addInitScript((user) => localStorage.setItem('Quor_User_json_string', user), JSON.stringify(result))
      await page.goto(`${world.url}/e2e/pages/page.html?show=${component}`)
    },
    async close() {
      await world.close()
      await rm(outDir, { recursive: true })
    },
  }
}
