// Installs what the tests need and runs them all: npm test
import { installBrowser, installPackages, run } from './prepare.mjs'

installPackages()
installBrowser()
run('npx', ['vue-tsc', '--noEmit'])
run('npx', ['eslint', '.'])
run('npx', ['vitest', 'run'])
run('npx', ['vitest', 'run', '-c', 'e2e/vitest.config.ts'])
console.log('All checks passed.')
