import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { getItem, setItem } from '@/platform/storage'
import { loadUser } from '@/services/auth'
import {
  checkLoadFlag, downloadMoreId, downloadMoreProdCode, getCreditBalance, getServiceTime, queryIndexImage,
} from '@/services/base'
import { updateDirectOrder } from '@/services/lov'
import { geUnReadCount } from '@/services/notice'
import { LoadDefaultSetting } from './menus'

declare module '@/app/state' {
  interface Shared {
    /** The app was opened from the unified login page and goes back there on exit. */
    unify_login: boolean
    /** Item screens show their record without letting it be edited. */
    ItemPageIsReadOnly: boolean
  }
}

/** Prepares the main page. False when nobody is signed in and the login page is coming up. */
export async function startApp(): Promise<boolean> {
  root.unify_login = getItem('unify_login') === 'unify_login'
  if (root.unify_login) setItem('unify_login', '')
  root.ItemPageIsReadOnly = false
  if (!(await loadUser())) return false
  LoadDefaultSetting()
  startServices()
  return true
}

/** None of these holds up the home screen. */
function startServices(): void {
  void downloadMoreId()
  void downloadMoreProdCode()
  void geUnReadCount()
  checkLoadFlag()
  void queryIndexImage()
  void getCreditBalance()
  void getServiceTime()
  if (root.user.appId === 'corvel') void updateDirectOrder()
}

export const current_version_number = (): string => `${ROOT.VERSION}.${ROOT.MINI_VERSION}`
