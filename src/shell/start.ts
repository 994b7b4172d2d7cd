import { isPhone, ROOT } from '@/app/config'
import { watchDoubleTaps } from '@/app/doubleTap'
import { root } from '@/app/state'
import { menu } from '@/navigation/container'
import { LoadDefaultSetting, offline } from '@/navigation/menus'
import { startSending } from '@/photos/outbox'
import { keepFieldInView } from '@/platform/keyboard'
import { getItem, removeItem, setItem } from '@/platform/storage'
import { loadUser } from '@/services/auth'
import { getServiceTime } from '@/services/clock'
import { getCreditBalance } from '@/services/credit'
import { recyleUpdate } from '@/services/errorLog'
import { downloadMoreId, downloadMoreProdCode } from '@/services/ids'
import { checkLoadFlag } from '@/services/lov'
import { updateDirectOrder } from '@/services/lov'
import { geUnReadCount } from '@/services/notice'
import { queryIndexImage } from './homeImages'

declare module '@/app/state' {
  interface Shared {
    /** The app was opened from the unified login page and goes back there on exit. */
    unify_login: boolean
    /** Item screens show their record without letting it be edited. */
    ItemPageIsReadOnly: boolean
  }
}

/** Prepares the main page. False when nobody is signed in and the login page is coming up. */
export function startApp(): boolean {
  root.unify_login = getItem('unify_login') === 'unify_login'
  if (root.unify_login) {
    setItem('unify_login', '')
    removeItem('Quor_signed_out')
  }
  root.ItemPageIsReadOnly = false
  if (!loadUser()) return false
  LoadDefaultSetting()
  watchDoubleTaps()
  keepFieldInView()
  return true
}

/** Called once the home screen stands: none of these may hold it up. */
export function startServices(): void {
  void downloadMoreId()
  void downloadMoreProdCode()
  void geUnReadCount()
  checkLoadFlag()
  void queryIndexImage()
  void getCreditBalance()
  void getServiceTime()
  if (offline === 'N') void import('@/offline/start').then(({ startOffline }) => startOffline())
  if (root.user.appId === 'corvel') void updateDirectOrder(offline === 'N')
  recyleUpdate()
  setTimeout(startSending, 5000)
  introduceClient()
}

/** Makes the client known to the server and to the messenger. */
function introduceClient(): void {
  const after = (seconds: number, run: () => unknown) => setTimeout(run, seconds * 1000)
  after(10, async () => (await import('@/services/loginLog')).loginLog())
  if (isPhone() && offline !== 'N') {
    const registration = import('@/services/deviceRegistration')
    void registration.then(({ watchPush }) => watchPush())
    after(6, async () => (await registration).register())
  }
  if (ROOT.CLIENT_TYPE === 'weixin') {
    void import('@/services/messengerSetup').then(({ setUpMessenger }) => setUpMessenger(menu.toggleMenu))
  }
}
