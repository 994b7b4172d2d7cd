import { shallowReactive } from 'vue'
import { agreed, showAlert } from '@/app/alert'
import { ask, DISMISSED } from '@/platform/dialogs'

/** When each click expression was last let through, by its text. */
export const ngClickDt = new Map<string, number>()

const noLimitFunction = new Set([
  'PxaTabSelectOne($index)',
  'PxaMenu()',
  'backToReportList()',
  'tryToChange()',
  'showOrderByPopover($event)',
  'showFilterDialog($event)',
  "signSave('signIn')",
  "signSave('signOut')",
  'addProduct()',
])
const THROTTLED = /Save|save|add|Add|gotoOrderDetail|\.popPage\(\)/

/** False for the expressions of which a second tap within the same second is dropped. */
export const checkLimitFunction = (expression: string): boolean =>
  !noLimitFunction.has(expression) && !THROTTLED.test(expression)

const REFUSED = '当前不允许执行该操作！'

/**
 * Runs the action of a tap. `expression` names the action: buttons with the same name share one
 * limit, so that a double tap does not save, add or go back twice.
 *
 *     <button @click="guard('saveOrder()', saveOrder, isReadOnly)">
 */
export function guard(expression: string, action: () => unknown, disabled = false): void {
  if (disabled) return showAlert(REFUSED)
  const now = Date.now()
  const last = ngClickDt.get(expression)
  if (last !== undefined && !checkLimitFunction(expression) && sameSecond(last, now)) {
    return console.info(`${expression}点击太快，我反应不过来了！`)
  }
  ngClickDt.set(expression, now)
  action()
}

const sameSecond = (a: number, b: number) => Math.floor(a / 1000) === Math.floor(b / 1000)

/** Runs the action once the user has agreed; without a question at once. `alertcallback` is said afterwards. */
export async function ngConfirmClick(
  alertmsg: string,
  action: () => unknown,
  disabled = false,
  alertcallback = '',
): Promise<void> {
  if (disabled) return showAlert(REFUSED)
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
  if (disabled) return showAlert(REFUSED)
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
