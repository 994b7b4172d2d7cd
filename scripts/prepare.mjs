import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Node.js 20.19 or newer is needed; this is ${process.versions.node}.`)
  process.exit(1)
}

/** Runs a command and ends this one with it when it fails. */
export function run(command, args, env = {}) {
  // On Windows npm and npx are scripts that only a shell starts.
  const shell = process.platform === 'win32'
  const { status } = spawnSync(command, args, { stdio: 'inherit', shell, env: { ...process.env, ...env } })
  if (status !== 0) process.exit(status ?? 1)
}

/** Installs the packages of the lock file, unless they are there. */
export function installPackages() {
  if (!isInstalled()) run('npm', ['ci', '--no-audit', '--no-fund'])
}

/** By npm's own list of what it installed, which it writes when all is done. */
function isInstalled() {
  const list = 'node_modules/.package-lock.json'
  if (!existsSync(list)) return false
  const packages = (file) => JSON.parse(readFileSync(file, 'utf8')).packages
  const installed = packages(list)
  // Optional ones are left out where they don't suit the machine.
  return Object.entries(packages('package-lock.json')).every(
    ([path, { version, optional }]) => !path || (path in installed ? installed[path].version === version : optional),
  )
}

const onPath = (names) =>
  (process.env.PATH ?? '').split(delimiter).some((folder) => names.some((name) => existsSync(join(folder, name))))

/** Browser tests run in the system's Chromium. */
export function installBrowser() {
  if (process.env.CHROMIUM || onPath(['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'])) return
  const isRoot = process.getuid?.() === 0
  if (isRoot && onPath(['apt-get'])) {
    console.log('Installing Chromium and a Chinese font …')
    try {
      execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' })
      const packages = ['install', '-y', '-qq', '--no-install-recommends', 'chromium', 'fonts-noto-cjk']
      execFileSync('apt-get', packages, { stdio: ['ignore', 'ignore', 'inherit'], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } })
      return
    } catch {
      // Said below.
    }
  }
  console.error('The browser tests need Chromium. Install it (Debian: apt-get install chromium fonts-noto-cjk) or name it in CHROMIUM.')
  process.exit(1)
}
