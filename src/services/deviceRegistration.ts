import { showAlert, showAPN } from '@/app/alert'
import { current_version_number, ROOT } from '@/app/config'
import { root } from '@/app/state'
import { deviceModel, deviceUUID } from '@/platform/device'
import { onPushOpened, waitForPushId } from '@/platform/push'
import { getItem, setItem } from '@/platform/storage'
import { http } from './http'

/** Keeps the number under which push notifications reach this phone, and shows those that the user opens. */
export async function watchPush(): Promise<void> {
  onPushOpened(showAPN)
  try {
    const id = await waitForPushId()
    if (id) setItem('registrationID', id)
  } catch (error) {
    console.info('push service:', error)
  }
}

/** Tells the server on which phone the user works. A number that comes later is told at the next start. */
export async function register(): Promise<void> {
  if (!ROOT.__ONLINE__) return showAlert('网络异常，请检查网络设置，并退出重新登录!')
  const { id: userId, name: userName } = root.user
  const mobileInfo = {
    id: '',
    userId,
    userName,
    version: deviceModel(),
    platform: ROOT.CLIENT_TYPE === 'android' ? 'ANDROID' : 'IOS',
    appVersion: current_version_number(),
    token: getItem('registrationID') || null,
    uuid: deviceUUID(),
    imei: '',
    appId: ROOT.APP_ID,
  }
  try {
    const { success, message } = await http.post('/mobile/mobileInfo/collectMobile', mobileInfo)
    if (!success) console.info(message || '出现网络异常，请检查网络或者重新登录！')
  } catch {
    console.info('device registration: no answer')
  }
}
