import type { Component } from 'vue'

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

export function registerPages(routes: Routes): void {
  for (const [path, entry] of Object.entries(routes)) {
    pages.set(normalPath(path), typeof entry === 'function' ? { load: entry } : entry)
  }
}

export const findPage = (path: string): Page | undefined => pages.get(normalPath(path))
