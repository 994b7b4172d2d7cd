/*
 * Runs the home screen: its page stack, its rotating banner and the credit balance. The stack goes
 * into the shared root, where other code can reach it. The controller must run inside an effect
 * scope, which stops the banner's timer and watcher when it ends.
 */
import { onScopeDispose, watch } from 'vue'
import { showAlert } from '@/app/alert'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { runAction } from '@/services/action'
import type { CreditBalance } from '@/services/credit'
import type { Envelope } from '@/services/http'

declare module '@/app/state' {
  interface Shared {
    /** The home screen's page stack, for what is started from the home screen. */
    IndexNavigator: PageStack
  }
}

export interface Home {
  /** The banner picture on show. */
  currentItem: number
  queryBalance(): Promise<void>
}

const BANNER_STEP = 3000

export function mainController(screen: Home): void {
  root.IndexNavigator = createStack()
  screen.currentItem = 0
  screen.queryBalance = queryBalance
  rotate(screen)
}

/** The banner sweeps to its last picture and back to the first. */
function rotate(screen: Home): void {
  // With three pictures the index goes 0, 1, 2, 1, 0: the step turns at either end. With fewer
  // than two it stays put.
  let step = 1
  const timer = setInterval(() => {
    const last = root.indexImageList.length - 1
    if (last < 1) return
    if (screen.currentItem >= last) step = -1
    if (screen.currentItem <= 0) step = 1
    screen.currentItem += step
  }, BANNER_STEP)
  onScopeDispose(() => clearInterval(timer))
  // A new list may be shorter than the old index, so the banner starts again.
  watch(() => root.indexImageList, () => (screen.currentItem = 0))
}

const amount = (value: unknown) => `￥${Number(value).toFixed(2)}`

async function queryBalance(): Promise<void> {
  const reply = await runAction<never, Envelope & CreditBalance>({
    path: '/dms/pick/queryUserBalance',
    body: { id: root.user.acctId },
    refused: '操作失败：',
    failed: '操作异常',
  })
  if (!reply) return
  // The balance can be words instead of a number, which amount would turn into ￥NaN.
  if (reply.accoutBalance === '无需信控校验') return showAlert('信控余额：无需信控校验')
  showAlert(`信控余额：${amount(reply.accoutBalance)}\n可用余额：${amount(reply.calcBalance)}`)
}
