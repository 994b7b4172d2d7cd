// Installs, builds and runs the app with its demo server: npm start
import { installPackages, run } from './prepare.mjs'

installPackages()
run('npx', ['vite', 'build', '--logLevel', 'warn'])
run('npx', ['tsx', 'server/main.ts'])
