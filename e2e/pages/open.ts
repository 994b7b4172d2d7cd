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
export async function openComponents(seed: 'story' | 'bulk' = 'story') {
  const outDir = await mkdtemp(join(tmpdir(), 'pages-'))
  const at = (path: string) => fileURLToPath(new URL(path, import.meta.url))
  await build({
    root: at('.'),
    configFile: at('../../vite.config.ts'),
    logLevel: 'error',
    // The folder is new and lies outside the project, which the builder would remark on.
    build: { outDir, emptyOutDir: true, target: 'esnext', rolldownOptions: { input: at('./page.html') } },
  })
  process.env.DIST = outDir
  const world = await openWorld(seed)

  return {
    ...world,
    /** Signs the user in and shows the component. */
    async show(page: Page, component: string, login: string): Promise<void> {
      const form = { j_username: login, j_password: 'demo123' }
      const reply = await page.request.post(`${world.url}/action/mobile/user/login`, { form })
      const { result } = (await reply.json()) as { result: object }
      await page.addInitScript((user) => localStorage.setItem('Quor_User_json_string', user), JSON.stringify(result))
      await page.goto(`${world.url}/page.html?show=${component}`)
    },
    async close() {
      await world.close()
      await rm(outDir, { recursive: true })
    },
  }
}
