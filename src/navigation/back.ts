import { ROOT } from '@/app/config'
import { popLatestPage } from '@/app/stack'
import { closeApp, onBackButton } from '@/platform/backButton'
import { closeTopmost, hideToast, toast } from '@/platform/dialogs'
import { holdsPage } from '@/services/action'
import { menu } from './container'
import { backToHome } from './menus'

const WINDOW = 2000
let leaveUntil = 0

/** What lies on top goes first, then the page, then the module; on the home screen the app closes. */
export function goBack(): void {
  if (holdsPage()) return
  if (closeTopmost() || popLatestPage()) return
  if (menu.isOpen && ROOT.CLIENT_TYPE !== 'ipad') return menu.toggleMenu()
  if (menu.page.back) return menu.page.back()
  if (backToHome()) return
  if (Date.now() < leaveUntil) {
    hideToast()
    return closeApp()
  }
  leaveUntil = Date.now() + WINDOW
  toast('请再点击一次退出!', WINDOW)
}

/** The messenger's browser has its own use for it. */
export function watchBackButton(): void {
  if (ROOT.CLIENT_TYPE !== 'weixin') onBackButton(goBack)
}
