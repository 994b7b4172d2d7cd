import { fileURLToPath } from 'node:url'
import { mergeConfig } from 'vite'
import app from '../../vite.config.ts'

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url))

// The screens beside this file, built as the app is.
export default mergeConfig(app, { root: at('.'), build: { rolldownOptions: { input: at('./page.html') } } })
