// Prints how fast the app is in a real browser with its processor slowed four times: npm run bench
import { installBrowser, installPackages, run } from './prepare.mjs'

installPackages()
installBrowser()
run('npx', ['tsx', 'e2e/bench/main.ts', ...process.argv.slice(2)])
