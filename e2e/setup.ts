import { execFile } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'

const cwd = fileURLToPath(new URL('..', import.meta.url))

/** Builds, once for all worlds, the app as users get it and the screens in `pages`. Answers how to clean up. */
export default async function setup(): Promise<() => Promise<void>> {
  const folder = await mkdtemp(join(tmpdir(), 'e2e-'))
  const end = () => rm(folder, { recursive: true, force: true })
  const build = async (name: string, config: string) => {
    const outDir = join(folder, name)
    // The folder is new, so that no other build of the project is in the way.
    const options = ['--config', config, '--outDir', outDir, '--emptyOutDir', '--bypass-lock', '--logLevel', 'error']
    // A process of its own, as the test runner's environment would make it a build for tests.
    const env = { ...process.env, NODE_ENV: 'production' }
    await promisify(execFile)(process.execPath, ['node_modules/vite/bin/vite.js', 'build', ...options], { cwd, env })
    return outDir
  }
  try {
    process.env.E2E_APP = await build('app', 'vite.config.ts')
    process.env.E2E_PAGES = await build('pages', 'e2e/pages/vite.config.ts')
  } catch (error) {
    await end()
    throw error
  }
  return end
}
