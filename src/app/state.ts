import { inject, onScopeDispose, provide, reactive, type InjectionKey } from 'vue'

/**
 * The fields that every screen can read. An area adds its own beside the code that owns them:
 *
 *     declare module '@/app/state' { interface Shared { currentSelectDot: string } }
 */
export interface Shared {}

/** The topmost layer of screen state. */
export const root = reactive({}) as Shared

/** A new layer of screen state: reads fall through to `above`, writes stay here. */
export function layer<T extends object>(above: object): T {
  // Vue asks every target whether it is a ref. Answered here, the question does not climb the
  // layers, which would double the cost of a read with each of them.
  return reactive(Object.create(above, { __v_isRef: { value: false } })) as T
}

/** What the opener of a page hands over with it. */
export interface PageData<D> {
  pageData: D
}

const SCREEN: InjectionKey<object> = Symbol('screen')
export const PAGE_DATA: InjectionKey<unknown> = Symbol('page data')

/**
 * The state of the component's screen. It lies below the state of the screen that holds the page,
 * and the controller's listeners, watchers and timers end with the component. A page that only reads
 * what the screens below it hold needs no controller: `useScreen<Pick<DotList, 'dotItem'>>()`.
 */
export function useScreen<S extends object>(controller?: (screen: S) => void): S {
  const screen = layer<S>(inject(SCREEN, root))
  const data = inject(PAGE_DATA, undefined)
  if (data !== undefined) (screen as PageData<unknown>).pageData = data
  provide(SCREEN, screen)
  // Pages below have data of their own or none.
  provide(PAGE_DATA, undefined)
  controller?.(screen)
  return screen
}

/** Asks whether the screen is still there: whoever waited for an answer must not act on what lies there now. */
export function stillOpen(): () => boolean {
  let isOpen = true
  onScopeDispose(() => (isOpen = false), true)
  return () => isOpen
}

/** Calls `run` after `ms` unless the screen is gone by then. */
export function later(run: () => void, ms: number): () => void {
  const timer = setTimeout(run, ms)
  const stop = () => clearTimeout(timer)
  onScopeDispose(stop, true)
  return stop
}
