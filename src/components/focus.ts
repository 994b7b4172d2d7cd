import { nextTick } from 'vue'
import { leaveField } from '@/platform/keyboard'

/** What was used last, even when it is gone by now. */
let latest: Element | undefined
/** What lies over the pages without being one: the last one keeps the focus. */
const layers: HTMLElement[] = []
const isBelow = (element: Element) => layers.length > 0 && !layers.at(-1)!.contains(element)
addEventListener('focusin', ({ target }) => {
  if (isBelow(target as Element)) takeFocus(boxOf(layers.at(-1)!))
  else latest = target as Element
})

interface Opener {
  element: Element
  /** The page around it: a row may be gone, when its list has been loaded anew, and its page still there. */
  page: Element | null | undefined
}
/** What was used before something came up over it. */
const openers = new WeakMap<Element, Opener>()

/** A page scrolls to its fields by itself, and must not jump before the user's eyes. */
function focus(element: Element): boolean {
  // Old web views don't know what is inert.
  if (isBelow(element) || element.closest('[inert]')) return false
  ;(element as HTMLElement).focus({ preventScroll: true })
  // After an Enter on the phone's own keyboard a browser would draw a frame around it.
  if (matchMedia('(hover: none)').matches) {
    element.classList.add('unframed')
    element.addEventListener('blur', () => element.classList.remove('unframed'), { once: true })
  }
  return document.activeElement === element
}

/** For what comes up: the keyboard goes away, and `giveFocusBack` finds its way. */
export function comeUp(layer: Element): void {
  if (latest) openers.set(layer, { element: latest, page: latest.closest('.page')?.querySelector(':scope > .content') })
  leaveField()
}

/** Takes the focus unless a field in it has done so already. */
export function takeFocus(element: HTMLElement): void {
  if (!element.contains(document.activeElement)) focus(element)
}

/** A field would bring up the keyboard of the phone, or once more what it has just opened. */
const isQuiet = (element: Element) => !element.matches('input, textarea') || (matchMedia('(hover: hover)').matches && !element.matches('[inputmode=none]'))

/** Returns to what was used before the layer came up or, where that is gone, to what lies around or below it. */
export async function giveFocusBack(layer: Element): Promise<void> {
  await nextTick()
  const { activeElement } = document
  if (activeElement && activeElement !== document.body && !layer.contains(activeElement)) return
  for (let from = openerAround(layer); from; from = openerAround(from.element)) {
    if (isQuiet(from.element) && focus(from.element)) return
    if (from.page && focus(from.page)) return
  }
}

/** What was used before the layer that an element lies on came up. It is asked for once, so that the way back comes to an end. */
function openerAround(element: Element): Opener | undefined {
  let above: Element | null = element
  while (above && !openers.has(above)) above = above.parentElement
  const opener = above ? openers.get(above) : undefined
  if (above) openers.delete(above)
  return opener
}

const boxOf = (layer: HTMLElement) => (layer.matches('[tabindex]') ? layer : (layer.firstElementChild as HTMLElement))

export function openLayer(layer: HTMLElement): void {
  comeUp(layer)
  layers.push(layer)
}

export function closeLayer(layer: HTMLElement): void {
  layers.splice(layers.indexOf(layer), 1)
  void giveFocusBack(layer)
}

/** On the layer of a dialog: it takes the focus to its box, holds it there, and gives it back. */
export const vLayer = { created: openLayer, mounted: (layer: HTMLElement) => takeFocus(boxOf(layer)), unmounted: closeLayer }
