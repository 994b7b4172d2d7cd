import { ROOT } from '@/app/config'
import { closeWindow } from '@/platform/messenger'

export const showLoginPage = (): void => location.replace('login.html')

/** Shows the login page; the messenger's browser closes its window instead, if it can. */
export function gotoLoginPage(): void {
  if (ROOT.CLIENT_TYPE === 'weixin') void closeWindow().then(showLoginPage)
  else showLoginPage()
}

export const gotoMainPage = (): void => location.replace('index.html')
