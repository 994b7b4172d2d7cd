import type { Page } from 'playwright-core'
import { openWorld } from '../world.ts'

/**
 * A world for tests of single components. A component is shown by a small screen of its own beside
 * this file; the app's own build knows nothing of them.
 */
export async function openComponents(seed: 'story' | 'bulk' = 'story') {
  const world = await openWorld(seed, process.env.E2E_PAGES)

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
  }
}
