import { ROOT } from '@/app/config'
import { popLatestPage } from '@/app/stack'
import { closeApp, onBackButton, onEscape } from '@/platform/backButton'
import { closeTopmost, hideToast, toast } from '@/platform/dialogs'
import { isTyping, leaveField } from '@/platform/keyboard'
import { holdsPage } from '@/services/action'
import { hasFixedMenu, menu } from './container'
import { backToHome } from './menus'

const WINDOW = 2000
let leaveUntil = 0

/** What lies on top goes first, then the page, then the module. False on the home screen. */
function stepBack(): boolean {
  if (holdsPage() || closeTopmost() || popLatestPage()) return true
  if (menu.isOpen && !hasFixedMenu()) menu.toggleMenu()
  else if (menu.page.back) menu.page.back()
  else return backToHome()
  return true
}

/** On the home screen the app closes. */
export function goBack(): void {
  if (stepBack()) return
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
  // What is being typed is left first, so that it isn't lost with its page.
  onEscape(() => closeTopmost() || (isTyping() ? leaveField() : stepBack()))
}
