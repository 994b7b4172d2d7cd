import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { gotoMainPage } from '@/app/navigate'
import {
  clearCredentials, getCredential, makeVerifier, matchesVerifier, removeCredential, setCredential,
} from '@/platform/credentials'
import { deviceUUID } from '@/platform/device'
import { clearUserItems, getItem, removeItem, setItem } from '@/platform/storage'
import { doubtSession, type User } from '@/services/auth'
import { http, UnsentFailure, type Envelope } from '@/services/http'
import { FORM_HEADER, formBody, LOGIN_PATH } from '@/services/loginForm'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'

type LoginReply = Envelope<Partial<User> | undefined>

interface LoginChoice {
  /** True on the online line. */
  onlineFlag: boolean
  rememberPassword: boolean
}

/** Login names carry no blanks and no small letters. */
export const normalName = (name: string): string => name.replace(/\s/g, '').toUpperCase()

/** Signs in and opens the main page, or says why not. */
export async function doLogin(typedName: string, password: string, choice: LoginChoice): Promise<void> {
  const name = normalName(typedName)
  // The network's own mark never keeps anybody from trying.
  ROOT.__ONLINE__ = true
  if (choice.onlineFlag) await loginOnline(name, password, choice.rememberPassword)
  else await loginOffline(name, password)
}

/** Checks against the last online login on this device. */
async function loginOffline(name: string, password: string): Promise<void> {
  const lastName = getItem('Quor_User_name')
  if (!lastName) return showAlert('上次登录用户名为空，无法离线登录！')
  const verifier = await getCredential('Quor_last_user_password_verifier')
  if (!verifier) return showAlert('上次登录密码为空，无法离线登录！')
  if (name !== lastName) return showAlert('用户名不符合上次登录用户，无法登录！')
  if (!(await matchesVerifier(password, verifier))) return showAlert('密码不正确！请确认')
  await setCredential('Quor_user_password', password)
  setItem('Quor_user_offline', 'N')
  removeItem('Quor_signed_out')
  gotoMainPage()
}

async function loginOnline(name: string, password: string, remember: boolean): Promise<void> {
  const body = formBody({
    j_username: name,
    j_password: password,
    j_appid: ROOT.APP_ID,
    // The server signs the same user in on his last position.
    j_postnid: name === getItem('Quor_User_name') ? getItem('Quor_User_postnId') : '',
  })
  const headers = { ...FORM_HEADER, deviceUUID: deviceUUID() }
  let hasLeft = false
  const ask = async () => {
    try {
      const reply = await http.post<never, LoginReply>(LOGIN_PATH, body, { headers })
      hasLeft = true
      return reply
    } catch (failure) {
      hasLeft ||= !(failure instanceof UnsentFailure)
      throw failure
    }
  }
  /** The phone goes on with its last user, the server perhaps with this one. */
  const giveUp = (reason: string) => {
    if (hasLeft && name !== getItem('Quor_User_name')) doubtSession()
    showAlert(reason)
  }

  showWaitModal('正在登录中...')
  let reply: LoginReply
  try {
    reply = await ask()
  } catch {
    try {
      reply = await ask()
    } catch {
      return giveUp('登陆失败,系统错误，请检查网络是否正常！')
    }
  } finally {
    hideWaitModal()
  }
  if (!reply.success) {
    return showAlert(reply.message === 'Bad credentials' ? '您输入的密码不正确，请确认！' : reply.message)
  }
  if (!reply.result?.login) {
    const second = await ask().catch(() => undefined)
    if (!second?.result?.login) return giveUp(second?.message || '登陆失败,系统错误!')
    reply = second
  }
  await doLoginSucess(reply, password, remember)
}

/** Keeps what the main page needs. Another user than the last one finds nothing of his. */
async function doLoginSucess({ result }: LoginReply, password: string, remember: boolean): Promise<void> {
  if (!result?.login) return
  const isOther = result.login !== getItem('Quor_User_name')
  const cleared = isOther && clearUserItems()
  // At once: pages of the former user that are still open see by it that the session is no longer theirs.
  const isStored = storeUser(result)
  if (isOther) await Promise.all([cleared, clearCredentials()])
  if (!isStored) {
    // Without its user record the main page would only lead back here.
    return showAlert('手机存储空间不足，无法登录，请清理后重试！')
  }
  if (remember) {
    await setCredential('Quor_user_password', password)
    await setCredential('Quor_last_user_password', password)
    await setCredential('Quor_last_user_password_verifier', await makeVerifier(password))
  } else {
    await removeCredential('Quor_user_password')
    await removeCredential('Quor_last_user_password')
    await removeCredential('Quor_last_user_password_verifier')
  }
  removeItem('Quor_signed_out')
  removeItem('Quor_session_in_doubt')
  gotoMainPage()
}

const storeUser = (user: Partial<User>): boolean =>
  setItem('Quor_User_json_string', JSON.stringify(user)) &&
  setItem('Quor_User_name', user.login ?? '') &&
  setItem('Quor_User_postnId', user.postn_id ?? '')
