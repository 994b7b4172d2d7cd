import type { Routes } from '@/app/pages'

export const routes: Routes = {
  'html/ext/ext.list': () => import('./ext.list.vue'),
  'html/ext/ext.item': () => import('./ext.item.vue'),
}
