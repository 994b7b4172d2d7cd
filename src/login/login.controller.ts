/*
 * Sets up the sign-in screen and starts two tasks it does not wait for: filling in the remembered
 * password and, on a phone, asking for a new version. Sign-in by password and by fingerprint both
 * go through `screen.login`, which reads the name and password from `screen.user`, so these must
 * be filled in first.
 */
import { shallowReactive } from 'vue'
import { showAlert } from '@/app/alert'
import { isPhone, login, ROOT, storedServer } from '@/app/config'
import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { openInApp } from '@/platform/browser'
import { getCredential } from '@/platform/credentials'
import { askFingerprint } from '@/platform/fingerprint'
import { getItem, setItem } from '@/platform/storage'
import { doLogin, normalName } from './login.service'

export interface Login {
  user: { username: string; password: string }
  /** The password comes from the phone's memory: it can be used and cleared, not read. */
  isRemembered: boolean
  onlineFlag: boolean
  rememberPassword: boolean
  appInfo: { IP: string; NAME: string }
  /** Sign-in by fingerprint is offered. */
  useTouch: boolean
  /** A new version must be installed first. */
  isUpdate: boolean
  isBusy: boolean
  loginNavigator: PageStack
  login(): Promise<void>
  toupper(): void
  changeLine(line: 'online' | 'offline'): void
  touchId(): Promise<void>
  gotoResetpasswd(): void
  goToNetPage(): void
}

export function loginController(screen: Login, loginNavigator: PageStack): void {
  const server = storedServer()
  // `onlineFlag` is left to `changeLine`, which is called further down.
  Object.assign(screen, {
    user: shallowReactive({ username: getItem('Quor_User_name'), password: '' }),
    isRemembered: false,
    rememberPassword: true,
    appInfo: { IP: ROOT.IP, NAME: server?.name ?? '' },
    useTouch: false,
    isUpdate: false,
    isBusy: false,
    loginNavigator,
  } satisfies Partial<Login>)

  screen.login = async () => {
    const { username, password } = screen.user
    if (isEmpty(username) || isEmpty(password)) return showAlert('登陆失败,请输入用户名密码!')
    // A second tap during a sign-in is ignored; `finally` frees the screen again even when
    // `doLogin` fails.
    if (screen.isBusy) return
    screen.isBusy = true
    await doLogin(username, password, screen).finally(() => (screen.isBusy = false))
  }
  screen.toupper = () => {
    screen.user.username = normalName(screen.user.username)
  }
  screen.changeLine = (line) => {
    screen.onlineFlag = line === 'online'
    setItem('Quor_user_offline', screen.onlineFlag ? 'Y' : 'N')
  }
  screen.touchId = async () => {
    if (!screen.useTouch || screen.isUpdate) return
    const answer = await askFingerprint('通过Home键验证已有手机指纹')
    // These two answers withdraw the offer. Any other answer but `verified` just ends the attempt,
    // and the fingerprint can be asked for again.
    if (answer === 'userFallback' || answer === 'unavailable') screen.useTouch = false
    if (answer !== 'verified') return
    fillPassword(screen, await getCredential('Quor_last_user_password'))
    await screen.login()
  }
  screen.gotoResetpasswd = () => openInApp(`${ROOT.__CRM_URL__}/forgotpassword.jsp`, '/mobile/close')
  screen.goToNetPage = () => loginNavigator.pushPage('html/net/net.list')

  // Every set-up of the screen begins online and stores that, whatever was chosen before.
  screen.changeLine('online')
  void offerRemembered(screen)
  if (isPhone()) void checkVersion(screen)
}

async function checkVersion(screen: Login): Promise<void> {
  const { updateVersion } = await import('@/services/version')
  screen.isUpdate = await updateVersion()
}

async function offerRemembered(screen: Login): Promise<void> {
  const remembered = await login.password
  // What the user has typed meanwhile stays.
  if (!screen.user.password) fillPassword(screen, remembered)
  // The fingerprint goes no further on the web, on Android or where `isTouch` is not `Y`; the
  // password filled in above stays.
  if (['web', 'android'].includes(ROOT.CLIENT_TYPE) || getItem('isTouch') !== 'Y') return
  // Set before `touchId` is called, which returns at once while `useTouch` is false, as it is when
  // no password was stored.
  screen.useTouch = (await getCredential('Quor_last_user_password')) !== ''
  await screen.touchId()
}

function fillPassword(screen: Login, password: string): void {
  screen.user.password = password
  // Follows the password, so filling in an empty one also ends the remembered state.
  screen.isRemembered = password !== ''
}
