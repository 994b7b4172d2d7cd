import { ROOT } from '@/app/config'
import { closeWindow } from '@/platform/messenger'

/** Shows the login page; the messenger's browser closes its window instead. */
export function gotoLoginPage(): void {
  if (ROOT.CLIENT_TYPE === 'weixin') closeWindow()
  else location.replace('login.html')
}

export const gotoMainPage = (): void => location.replace('index.html')
