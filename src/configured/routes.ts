/*
 * Loads a page's component when the function under its path is called, not before.
 */
import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/ext/ext.item': undefined
  }
}

export const routes: Routes = {
  'html/ext/ext.list': () => import('./ext.list.vue'),
  'html/ext/ext.item': () => import('./ext.item.vue'),
}
