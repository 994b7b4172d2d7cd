import { agreed } from '@/app/alert'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { clearCredentials } from '@/platform/credentials'
import { hasDatabases } from '@/platform/database.folder'
import { closeWindow } from '@/platform/messenger'
import { clearItems, removeItem, setItem } from '@/platform/storage'
import { logout } from '@/services/session'

// The ways out of the account. Orders taken offline may exist on this phone alone: whoever is about to
// give them up, or to go while they wait here, is asked first.

const store = () => import('@/offline/sqliteService')

/** True when every offline order has reached the server, or the user goes on all the same. */
async function mayGo(warning: (unsent: number) => string): Promise<boolean> {
  if (!(await hasDatabases())) return true
  try {
    const unsent = await (await store()).countUnsentOrders()
    return unsent === 0 || (await agreed(warning(unsent), '操作警告'))
  } catch {
    return agreed('无法确认离线订单是否都已上传，继续操作可能会丢失订单！', '操作警告')
  }
}

/** For what takes the offline data away. */
export const mayDropOrders = () => mayGo((unsent) => `还有${unsent}张离线订单未上传，继续操作将会丢失这些订单！`)

/** For what ends the session alone: the orders stay on this phone for their owner. */
export const mayLeaveOrders = () => mayGo((unsent) => `还有${unsent}张离线订单未上传，需要您在本机重新登录后才能上传！`)

/** Keeps the next person out of the account. Where the storage is full the logs make room for that, or the user's record. */
function markSignedOut(): void {
  for (const key of ['Quor_Console_Log', 'PXA_ERROR_LOG_TEMP', 'Quor_User_json_string'] as const) {
    if (setItem('Quor_signed_out', 'Y')) return
    removeItem(key)
  }
  setItem('Quor_signed_out', 'Y')
}

async function showLogin(closes = false): Promise<void> {
  markSignedOut()
  if (closes) await closeWindow()
  location.replace(root.unify_login ? '../unify_login.html' : 'login.html')
}

/** Ends the session. The phone goes on knowing its user. */
export async function leave(): Promise<void> {
  if (!(await mayLeaveOrders())) return
  logout()
  await showLogin()
}

/** Ends the session and forgets how the user signed in. */
export async function signOut(clears = false): Promise<void> {
  logout()
  if (clears) await clearItems()
  await clearCredentials()
  removeItem('isTouch')
  removeItem('isGesture')
  await showLogin(ROOT.CLIENT_TYPE === 'weixin')
}

/** As `signOut`, and the offline data goes too; `clears`: everything else as well. */
export async function exit(clears = false): Promise<void> {
  if (!(await mayDropOrders())) return
  if (ROOT.CLIENT_TYPE === 'weixin') {
    logout()
    if (clears) await clearItems()
    return showLogin(true)
  }
  if (await hasDatabases()) await (await store()).deleteDataBase()
  await signOut(clears)
}
