import { shallowReactive } from 'vue'
import { ROOT } from '@/app/config'
import { emit } from '@/app/events'
import { isEmpty } from '@/app/helpers'

/** The one mask that covers the page while the server is asked. */
export const waitMask = shallowReactive({ visible: false, modalTip: '', rootCanCancelExec: false })

let timers: ReturnType<typeof setTimeout>[] = []
let cancelTimer: ReturnType<typeof setTimeout> | undefined

/** Whether somebody needs the mask still, whoever takes it away. */
let isHeld = (): boolean => false
export const holdMask = (asked: () => boolean): void => void (isHeld = asked)

/** Covers the page unless `hideWaitModal` comes first. Only a list query can be cancelled. */
export function showWaitModal(text?: string, isListQuery = false): void {
  stopTimers()
  waitMask.modalTip = isEmpty(text) ? '请求中...' : text!
  waitMask.rootCanCancelExec = false
  // The limits are whole seconds to be exceeded, hence the second more.
  const after = (seconds: number, run: () => void) => setTimeout(run, (seconds + 1) * 1000)
  if (isListQuery) cancelTimer = after(ROOT.EXECUTE_CAN_CANCEL, () => (waitMask.rootCanCancelExec = true))
  timers = [setTimeout(() => (waitMask.visible = true), 100), after(ROOT.EXECUTE_WAIT_MAX_TIME, uncover)]
}

/** The page is free again, unless a save needs the mask still: then only the list query's part of it ends. */
export function hideWaitModal(): void {
  if (!isHeld()) return uncover()
  clearTimeout(cancelTimer)
  waitMask.rootCanCancelExec = false
}

function uncover(): void {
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
  clearTimeout(cancelTimer)
}
