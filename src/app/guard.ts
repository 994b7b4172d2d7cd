import { shallowReactive } from 'vue'
import { agreed, showAlert } from '@/app/alert'
import { ask, DISMISSED } from '@/platform/dialogs'

/** When each action was last let through, by its name. */
export const ngClickDt = new Map<string, number>()

const REFUSED = '当前不允许执行该操作！'

/** Whether a control can be used now. If not, its tap says so. */
export function isAllowed(disabled: boolean | undefined): boolean {
  if (disabled) showAlert(REFUSED)
  return !disabled
}

/**
 * Runs the action of a tap, and drops a second tap within the same second of the clock, so that nothing is
 * saved, added or left twice. Buttons with the same name share the limit.
 *
 *     <button @click="guard('saveOrder()', saveOrder, isReadOnly)">
 */
export function guard(name: string, action: () => unknown, disabled = false): void {
  if (!isAllowed(disabled)) return
  const now = Date.now()
  const last = ngClickDt.get(name)
  if (last !== undefined && sameSecond(last, now)) return console.info(`${name}点击太快，我反应不过来了！`)
  ngClickDt.set(name, now)
  action()
}

/** Whether a second tap on a button that the server describes may follow at once: the words of its expression tell. */
export const checkLimitFunction = (expression: string): boolean => !/Save|save|add|Add|gotoOrderDetail|\.popPage\(\)/.test(expression)

const sameSecond = (a: number, b: number) => Math.floor(a / 1000) === Math.floor(b / 1000)

/** Runs the action once the user has agreed; without a question at once. `alertcallback` is said afterwards. */
export async function ngConfirmClick(
  alertmsg: string,
  action: () => unknown,
  disabled = false,
  alertcallback = '',
): Promise<void> {
  if (!isAllowed(disabled)) return
  if (!alertmsg) return void action()
  if (!(await agreed(alertmsg))) return
  action()
  if (alertcallback) showAlert(alertcallback)
}

/** Asks for a text and runs the action with it; without a question at once. */
export async function ngPromptClick(
  alertmsg: string,
  action: (context: string) => unknown,
  disabled = false,
  alertcallback = '',
): Promise<void> {
  if (!isAllowed(disabled)) return
  if (!alertmsg) return void action('')
  const input = shallowReactive({ value: '' })
  if ((await ask({ title: ' ', message: alertmsg, buttons: ['确定'], input })) === DISMISSED) return
  action(input.value)
  if (alertcallback) showAlert(alertcallback)
}

/** The action, deaf to further calls while it is under way: for what takes several requests. */
export function oneAtATime<A extends unknown[]>(action: (...args: A) => Promise<unknown>): (...args: A) => Promise<void> {
  let isRunning = false
  return async (...args) => {
    if (isRunning) return
    isRunning = true
    try {
      await action(...args)
    } finally {
      isRunning = false
    }
  }
}
