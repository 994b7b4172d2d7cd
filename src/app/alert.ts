import { isPhone } from '@/app/config'
import { isEmpty } from '@/app/helpers'
import { addLogToArray } from '@/app/log'
import { ask, DISMISSED, toast } from '@/platform/dialogs'

/** Said where there is nothing to say, which mostly means that no answer came. */
export const NO_WORDS = '内容为空,出现网络异常，请检查网络或者重新登录！'

/** Tells the user something: the usual way to report a result, a refusal or a failure. */
export function showAlert(message?: unknown): void {
  const text = message == null ? NO_WORDS : String(message)
  addLogToArray(`弹出消息：${text}`)
  if (isPhone()) toast(text)
  else notice(isEmpty(text) ? '提示' : text)
}

const notice = (message: string): void => void ask({ title: '提示', message, buttons: ['确定'] })

/** For what takes longer to read than a short message lasts: it stays until the user closes it. */
export function showNotice(message: string): void {
  addLogToArray(`弹出消息：${message}`)
  notice(message)
}

/** Shows the text of a push notification that the user opened. */
export function showAPN(message: string): void {
  const title = '推送通知'
  void ask({ title, message: isEmpty(message) ? title : message, buttons: ['确定'] })
}

/** Offers ways of doing one thing; the callback gets the index of the chosen entry. That of "取消" lies behind the last button. */
export function openActionSheet(title: string, buttons: string[], callback: (index: number) => void): void {
  if (isEmpty(buttons)) return showAlert('按钮参数必输!')
  void ask({ kind: 'sheet', title: isEmpty(title) ? '提示' : title, buttons: [...buttons, '取消'] }).then((index) => {
    if (index !== DISMISSED) callback(index)
  })
}

/** Asks before an action that can't be taken back; runs it on consent alone. */
export function confirm(action: () => void): void {
  void agreed('您确定要继续该操作吗?', '操作警告').then((yes) => yes && action())
}

/** The standard question before a deletion, a submission and the like. */
export async function agreed(message: string, title = '操作提示', buttons = ['放弃', '继续操作']): Promise<boolean> {
  return (await ask({ title, message, buttons })) === 1
}
