import '@/styles/app.css'
import { createApp } from 'vue'
import { showAlert } from '@/app/alert'
import { configure, ROOT, watchNetwork } from '@/app/config'
import { addLogToArray, logUncaughtErrors, restoreLog } from '@/app/log'
import { showLoginPage } from '@/app/navigate'
import { allPages, registerLater, registerPages } from '@/app/pages'
import { root } from '@/app/state'
import { keepOwnFiles } from '@/platform/ownFiles'
import { getItem } from '@/platform/storage'
import { isStillSignedIn } from '@/services/auth'
import { installSend } from '@/services/http'
import { sessionRecoverer } from '@/services/session'
import AppShell from './AppShell.vue'
import Home from './Home.vue'
import { startApp, startServices } from './start'

registerPages({ 'html/main/main': { component: Home } })
registerLater(() => import('./routes'))

restoreLog()
watchNetwork()
logUncaughtErrors()
// The browser may have kept the page as it was when its user signed out.
addEventListener('pageshow', ({ persisted }) => persisted && getItem('Quor_signed_out') && showLoginPage())
// Another tab changes the user.
addEventListener('storage', ({ key }) => root.user && /^Quor_(signed_out|User_json_string)$/.test(key ?? '') && isStillSignedIn())

void configure().then((read) => {
  // The messenger's browser has no silent re-login.
  if (ROOT.CLIENT_TYPE !== 'weixin') installSend(sessionRecoverer)
  if (/iphone x/i.test(navigator.userAgent)) document.documentElement.classList.add('iphonex-container')
  if (!startApp()) return

  const app = createApp(AppShell)
  app.config.errorHandler = (error, _screen, info) => {
    addLogToArray(`出现异常。caused by${info}`)
    addLogToArray(error instanceof Error ? (error.stack ?? error.message) : error)
    console.error(error)
  }
  app.mount('#app')
  whenIdle(() => {
    // Whoever taps earlier asks for them himself.
    allPages().catch(() => undefined)
    startServices()
  })
  // Later than what the first taps need.
  setTimeout(keepOwnFiles, 5000)
  if (!read) showAlert('读取配置失败，请检查网络后重新打开！')
})

/** Once the first screens are drawn. Not every web view tells when it is idle. */
function whenIdle(run: () => void): void {
  if ('requestIdleCallback' in globalThis) requestIdleCallback(run, { timeout: 1000 })
  else setTimeout(run, 300)
}
