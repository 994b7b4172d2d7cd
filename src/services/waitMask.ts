import { shallowReactive } from 'vue'
import { ROOT } from '@/app/config'
import { emit } from '@/app/events'
import { isEmpty } from '@/app/helpers'

/** The one mask that covers the page while the server is asked. */
export const waitMask = shallowReactive({ visible: false, modalTip: '', rootCanCancelExec: false })

let timers: ReturnType<typeof setTimeout>[] = []

/** Covers the page unless `hideWaitModal` comes first. Only a list query can be cancelled. */
export function showWaitModal(text?: string, isListQuery = false): void {
  stopTimers()
  waitMask.modalTip = isEmpty(text) ? '请求中...' : text!
  waitMask.rootCanCancelExec = false
  // The limits are whole seconds to be exceeded, hence the second more.
  const after = (seconds: number, run: () => void) => timers.push(setTimeout(run, (seconds + 1) * 1000))
  timers.push(setTimeout(() => (waitMask.visible = true), 100))
  if (isListQuery) after(ROOT.EXECUTE_CAN_CANCEL, () => (waitMask.rootCanCancelExec = true))
  after(ROOT.EXECUTE_WAIT_MAX_TIME, hideWaitModal)
}

export function hideWaitModal(): void {
  stopTimers()
  waitMask.visible = false
  waitMask.rootCanCancelExec = false
}

/** The mask's cancel control: gives up the list query that was started last. */
export function rootCancelExec(): void {
  emit('cancelAllExec', '')
  hideWaitModal()
}

function stopTimers(): void {
  timers.forEach(clearTimeout)
  timers = []
}
