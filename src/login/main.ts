/*
 * Starts the login page. Sending with retries and the page of servers are set up first, then the
 * configuration is read, and the form is mounted whether or not that succeeded; a failed read is
 * told afterwards, over the standing form.
 */
import '@/styles/base.css'
import { createApp } from 'vue'
import { showAlert } from '@/app/alert'
import { configure, watchNetwork } from '@/app/config'
import { restoreLog } from '@/app/log'
import { registerPages } from '@/app/pages'
import { onDeviceReady } from '@/platform/device'
import { askPermissions } from '@/platform/permissions'
import { installSend } from '@/services/http'
import LoginApp from './LoginApp.vue'
import { retryInterceptor } from './retry'

/**
 * Merged into the shared Pages interface, under the same name as registered below.
 */
declare module '@/app/pages' {
  interface Pages {
    'html/net/net.list': undefined
  }
}

restoreLog()
watchNetwork()
onDeviceReady(() => void askPermissions())
installSend(retryInterceptor)
registerPages({ 'html/net/net.list': () => import('./NetList.vue') })

void configure().then((read) => {
  createApp(LoginApp).mount('#app')
  // Not before the form stands, which it would hold up on a weak line.
  for (const link of document.querySelectorAll<HTMLLinkElement>('link[rel=later]')) link.rel = 'prefetch'
  if (!read) showAlert('读取配置失败，请检查网络后重新打开！')
})
