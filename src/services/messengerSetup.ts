import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { loadMessengerKit, type MessengerKit } from '@/platform/messenger'
import { http, type Envelope } from './http'

/** Fits the main page into the messenger's browser, whose back button then opens and closes the menu. */
export function setUpMessenger(toggleMenu: () => void): void {
  trapBack(toggleMenu)
  const { messenger } = ROOT.SETTINGS
  if (!messenger) return
  const kit = loadMessengerKit(messenger.sdk)
  void kit.then((loaded) => loaded.ready(() => loaded.hideOptionMenu()))
  void getSingure(kit)
}

function trapBack(toggleMenu: () => void): void {
  const stay = () => history.pushState({ title: 'title', url: '#' }, 'title', '#')
  stay()
  // Older web views also report a step back when the page has loaded.
  setTimeout(() => {
    addEventListener('popstate', () => {
      toggleMenu()
      stay()
    })
  }, 1000)
}

/** Has the page's address signed, without which the messenger refuses its functions. */
async function getSingure(kit: Promise<MessengerKit>): Promise<void> {
  const params = { wx_og_id: ROOT.WX_OG_ID, jsUrl: location.href.split('#')[0] }
  try {
    const reply = await http.get<never, Envelope & { signature: string }>('/mobile/user/getSignature', params)
    if (!reply.success) return console.info('signature refused:', reply.message)
    config(await kit, reply.signature)
  } catch {
    showAlert('系统错误!')
  }
}

function config(kit: MessengerKit, signature: string): void {
  const { appId, timestamp, nonceStr } = ROOT.SETTINGS.messenger!
  kit.error(() => showAlert('微信签名失败.'))
  kit.config({ debug: false, appId, timestamp, nonceStr, signature, jsApiList: ['chooseImage', 'uploadImage', 'getLocation'] })
}
