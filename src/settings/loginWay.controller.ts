/*
 * Keeps the switches for fingerprint and gesture sign-in in step with storage. A switch has
 * already changed lWay when its handler runs, so the handler either confirms the new position or
 * moves it back. Only isTouch is ever written here, and only after a verified finger or a
 * confirmed switching off.
 */
import { agreed, showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { askFingerprint, hasFingerprint } from '@/platform/fingerprint'
import { getItem, setItem } from '@/platform/storage'

type Flag = 'Y' | 'N'

export interface LoginWay {
  lWay: { isTouch: Flag; isGesture: Flag }
  /** The phone can tell its user by his finger. */
  supportTouch: boolean
  /** They run when their switch has been moved. */
  touch(): Promise<void>
  gesture(): void
}

/**
 * A key that holds anything but 'Y', or was never set, reads as 'N'.
 */
const flag = (key: 'isTouch' | 'isGesture'): Flag => (getItem(key) === 'Y' ? 'Y' : 'N')

export async function loginWayController(screen: LoginWay): Promise<void> {
  screen.lWay = { isTouch: flag('isTouch'), isGesture: flag('isGesture') }
  screen.supportTouch = false
  screen.touch = () => (screen.lWay.isTouch === 'Y' ? switchOn(screen) : switchOff(screen))
  screen.gesture = () => {
    showAlert('手势登录将再后续版本开通，敬请期待.')
    screen.lWay.isGesture = 'N'
  }
  if (!['web', 'android'].includes(ROOT.CLIENT_TYPE)) screen.supportTouch = await hasFingerprint()
}

async function switchOn({ lWay }: LoginWay): Promise<void> {
  const answer = await askFingerprint('通过Home键验证已有手机指纹')
  if (answer === 'verified') {
    setItem('isTouch', 'Y')
    return showAlert('指纹登录已开启.')
  }
  lWay.isTouch = 'N'
  if (answer === 'userFallback') showAlert('开启指纹识别不支持密码输入.')
}

async function switchOff({ lWay }: LoginWay): Promise<void> {
  if (!(await agreed('确认关闭指纹登录？', '操作提示', ['取消', '关闭']))) {
    // Storage has not been touched yet, so only the switch needs to go back.
    lWay.isTouch = 'Y'
    return
  }
  setItem('isTouch', 'N')
  showAlert('指纹登录已关闭.')
}
