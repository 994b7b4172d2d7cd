import type { Component } from 'vue'

/**
 * The pages that screens open, and what is handed over with each; `undefined` where that is nothing. An
 * area declares its own beside its routes:
 *
 *     declare module '@/app/pages' { interface Pages { 'html/visit/visit.plan.detail': Visit } }
 */
export interface Pages {}

export type PagePath = keyof Pages & string

/** The pages that can be opened with such data, or without any. */
export type PageFor<Data = undefined> = { [P in PagePath]: [Data] extends [Pages[P]] ? P : never }[PagePath]

/** What is handed over, as arguments: none where nothing is expected. */
export type Handed<Data> = undefined extends Data ? [data?: Data] : [data: Data]

type Load = () => Promise<{ default: Component }>

export interface Page {
  load?: Load
  /** A screen that is there from the start. */
  component?: Component
  /** Properties of the component: what tells variants of one screen apart. */
  props?: Record<string, unknown>
}

/** Page path, as the server's menu and the screens name it, to the screen that shows it. */
export type Routes = Record<string, Load | Page>

/** A variant of a screen that serves several page paths. */
export const screen = (load: Load, props: Record<string, unknown>): Page => ({ load, props })

const pages = new Map<string, Page>()

/** Paths come with and without their ending, and with "./" before them. */
export const normalPath = (path: string): string => path.replace(/^\.?\//, '').replace(/\.html$/, '')

/** Two screens for one path are a mistake that nobody would notice on the phone. */
export function registerPages(routes: Routes): void {
  for (const [path, entry] of Object.entries(routes)) {
    const name = normalPath(path)
    if (pages.has(name)) throw new Error(`two screens for ${name}`)
    pages.set(name, typeof entry === 'function' ? { load: entry } : entry)
  }
}

/** Where the pages are registered that the app doesn't begin with. */
let loadMore: () => Promise<unknown> = () => Promise.resolve()
let more: Promise<unknown> | undefined

export const registerLater = (load: typeof loadMore): void => void (loadMore = load)

/** Loads their table, once; after a failure it can be tried again. */
export const allPages = (): Promise<unknown> =>
  (more ??= loadMore().catch((error: unknown) => {
    more = undefined
    throw error
  }))

/** A page of the table as far as it is loaded; whoever belongs to one of the later pages finds all of them. */
export const findPage = (path: string): Page | undefined => pages.get(normalPath(path))
