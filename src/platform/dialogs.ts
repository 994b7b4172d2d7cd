import { shallowReactive, shallowRef, type Component } from 'vue'

/** A dialog on the screen. All its texts are shown as text, never as markup. */
export interface Dialog {
  kind: 'dialog' | 'sheet'
  title: string
  message: string
  /** The last one is the main button of a dialog. */
  buttons: string[]
  /** Whether a tap outside or the back button closes it. */
  cancelable: boolean
  /** A text the user fills in. */
  input?: { value: string }
  close(button: number): void
}

/** The answer to a dialog that was closed without a button. */
export const DISMISSED = -1

export const dialogs = shallowReactive<Dialog[]>([])
export const toastText = shallowRef('')

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** A short message that fades by itself. */
export function toast(text: string, ms = 2000): void {
  toastText.value = text
  clearTimeout(toastTimer)
  toastTimer = setTimeout(hideToast, ms)
}

export function hideToast(): void {
  toastText.value = ''
}

type Question = Partial<Omit<Dialog, 'close'>> & { buttons: string[] }

/** Asks, and answers with the index of the button or `DISMISSED`. */
export function ask(question: Question): Promise<number> {
  return new Promise((resolve) => {
    const dialog: Dialog = {
      kind: 'dialog',
      title: '',
      message: '',
      cancelable: true,
      ...question,
      close(button) {
        const at = dialogs.indexOf(dialog)
        if (at < 0) return
        dialogs.splice(at, 1)
        resolve(button)
      },
    }
    dialogs.push(dialog)
  })
}

/** A panel that opens beside the control that was tapped, or at the foot of the screen, and closes with a tap outside it. */
export interface Popover {
  readonly content: Component
  visible: boolean
  /** The tapped control; none in the middle of the screen. */
  anchor: DOMRect | undefined
  /** Where the page of that control begins; what lies beside the page stays in reach. */
  left: number
  atFoot: boolean
  /** What it is called for those who don't see where it stands. */
  name: string
}

export const popovers = shallowReactive<Popover[]>([])

/** Whether the pages lie below one of them. What stands beside the page of a popover stays in reach. */
export const liesBelow = (): boolean => dialogs.length > 0 || popovers.some(({ left }) => !left)

export function hidePopover(popover: Popover): void {
  popover.visible = false
  const at = popovers.indexOf(popover)
  if (at >= 0) popovers.splice(at, 1)
}

let changes = 0
/** Tells whoever wants to show one later whether the page has changed meanwhile. */
export const pageChanges = (): number => changes

/** For when the page changes below them. */
export function hidePopovers(): void {
  changes++
  ;[...popovers].forEach(hidePopover)
}

export function createPopover(content: Component, atFoot = false) {
  const popover: Popover = shallowReactive({ content, visible: false, anchor: undefined, left: 0, atFoot, name: '' })
  return {
    get visible() {
      return popover.visible
    },
    show(event?: Event) {
      const target = event?.currentTarget ?? event?.target
      const control = target instanceof Element ? target : undefined
      popover.anchor = control?.getBoundingClientRect()
      popover.name = control?.getAttribute('aria-label') || control?.textContent?.trim() || '请选择'
      popover.left = control?.closest('.page')?.getBoundingClientRect().left ?? 0
      popover.visible = true
      if (!popovers.includes(popover)) popovers.push(popover)
    },
    hide: () => hidePopover(popover),
    toggle(event?: Event) {
      if (popover.visible) this.hide()
      else this.show(event)
    },
  }
}

export type PopoverHandle = ReturnType<typeof createPopover>

/** Closes what lies over the pages, topmost first. False when there is nothing. */
export function closeTopmost(): boolean {
  const dialog = dialogs.at(-1)
  if (dialog) {
    if (dialog.cancelable) dialog.close(DISMISSED)
    return true
  }
  const popover = popovers.at(-1)
  if (popover) hidePopover(popover)
  return popover !== undefined
}
